#pragma once

#include "storage/file_info.h"

/** "1.44MB" */
tString SizeText(std::int64_t bytes);
/** In the user's format; empty for a file without one. */
tString FileDateText(const tFileInfo& file);
/** "Sonar chart log" */
tString FileTypeText(int fileType);
/** "Card 1  (1.44MB free)", of a formatted drive. */
tString DriveText(int drive);
