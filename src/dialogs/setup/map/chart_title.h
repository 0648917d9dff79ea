#pragma once

#include "core/text/string.h"

class tFileReader;

/** What a chart calls itself, without opening it for drawing. Its file's name tells the format, and
 *  stands in for a title that is missing or cannot be read. */
tString ChartTitle(tFileReader& file, const tString& fileName);
