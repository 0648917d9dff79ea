#pragma once

#include <string>

#include "graphics/rect.h"

/** Writes what the screen shows as a picture; the name's ending says of which kind. */
void SaveScreen(const std::string& file, const tRect& part = {0, 0, 799, 599});
