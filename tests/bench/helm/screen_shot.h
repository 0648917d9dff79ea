#pragma once

#include <string>

/** Writes what the screen shows as a picture; the name's ending says of which kind. */
void SaveScreen(const std::string& file);
