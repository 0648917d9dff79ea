#pragma once

#include "core/text/string.h"
#include "graphics/rect.h"

/** A text made to fit a room: wrapped where the room is high enough, else in smaller letters, down
 *  to the smallest that are read at arm's length, and then cut and marked with "..". */
struct tFittedText {
  tString text;
  int font = 12;
  tSize size;
};
tFittedText FitInto(const tString& text, int font, tSize room);
/** One line, which only its width limits. */
tFittedText FitLine(const tString& text, int font, int width);
/** The same in one size, as neighbours have it. */
tString CutLine(const tString& text, int font, int width);
