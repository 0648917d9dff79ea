#pragma once

#include "core/geo/screen_point.h"
#include "core/text/string.h"

class tCanvas;

/** A symbol, a name, or a symbol with its name. In a tilted view they are not drawn into the flat
 *  picture but listed, for the page to set them upright on the tilted one. */
struct tLabelQueueEntry {
  static constexpr int kNoSymbol = 20000, kNoBox = 255;

  /** On the flat picture. */
  tScreenPoint pixel;
  int iconSet = 0;
  int symbol = kNoSymbol;

  tString text;
  /** Of the text from the point. */
  tScreenPoint offset;
  int font = 0;
  /** tTextFlag. */
  int textFlags = 0;
  int angle = 0;
  std::uint8_t textColour = 0, outlineColour = 0;
  std::uint8_t boxColour = kNoBox, boxTextColour = kNoBox;

  void Draw(tCanvas& canvas, tScreenPoint at) const;
};
