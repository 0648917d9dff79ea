#pragma once

#include <string_view>

#include "core/text/string.h"

/** Whether a card can keep a file under the name, which the user may have typed. */
bool IsLegalCardName(const tString& name);
/** The name with '_' in place of what no card can keep. */
tString LegalCardName(tString name);

/** A name of the PC as the unit's own texts can hold it. Letters that its fonts lack become '_',
 *  since no file could be made under a name with question marks. */
tString NameFromPc(std::string_view utf8);
/** The last part of a card's path as the screens show it: "RUN001.BIN" is Run001.bin. */
tString ShownCardName(std::string_view path);

/** Of "Track.gpx" a Mac keeps what it knows in "._Track.gpx", which is none of the user's files. */
bool IsNoteOfAMac(std::string_view name);

/** The part of a path behind its drive letter, and behind its last backslash. */
tString WithoutDrive(const tString& path);
tString WithoutFolders(const tString& path);

/** In any letter case. */
bool IsSameName(tString a, tString b);
