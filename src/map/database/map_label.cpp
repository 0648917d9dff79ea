#include "map/database/map_label.h"

#include "graphics/canvas.h"

void tLabelQueueEntry::Draw(tCanvas& canvas, tScreenPoint at) const {
  if (symbol != kNoSymbol) {
    canvas.SelectIconSet(iconSet);
    canvas.DrawIcon(at, symbol, true);
  }
  if (text.IsEmpty()) return;
  canvas.SelectFont(font);
  canvas.SetColor(kSlotText, textColour);
  canvas.SetColor(kSlotTextOutline, outlineColour);
  if (boxColour != kNoBox) {
    canvas.SetColor(kSlotFill, boxColour);
    canvas.SetColor(kSlotLine, boxTextColour);
  }
  canvas.DrawText(at + offset, text, textFlags, angle);
}
