#include "pages/map/exit_box.h"

#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "graphics/icon_set.h"
#include "pages/map/cursor_texts.h"

std::pair<std::vector<int>, bool> ShownServices(const tExitSummary& exit) {
  constexpr std::size_t kMost = 4;
  std::vector<int> symbols;
  for (const int symbol : exit.serviceSymbols) {
    if (symbol == tIconSet::kNoIcon || std::ranges::count(symbols, symbol) > 0) continue;
    if (symbols.size() == kMost) return {symbols, true};
    symbols.push_back(symbol);
  }
  return {symbols, false};
}

void DrawExitBox(tCanvas& canvas, const tRect& area, tScreenPoint cursor, const tExitSummary& exit,
                 const tString& way) {
  constexpr int kFont = 12, kAir = 3, kOffCursor = 20, kMapSymbols = 7;
  const tString label = !exit.name.IsEmpty()   ? Tr("Exit##highway") + " " + exit.name
                        : !exit.mile.IsEmpty() ? Tr("Mile") + " " + exit.mile
                                               : tString();
  const tString text = JoinLines({label, way});
  const auto [symbols, hasMore] = ShownServices(exit);
  const tString more = hasMore ? "..." : "";

  const tSize letters = tGraphics::GetTextExtent(kFont, text);
  tSize row{tGraphics::GetTextExtent(kFont, more).width, 0};
  for (const int symbol : symbols) {
    const tSize size = tGraphics::GetIconSize(kMapSymbols, symbol);
    row = {row.width + size.width + kAir, std::max(row.height, size.height + kAir)};
  }
  const tSize size{std::max(letters.width, row.width) + 2 * kAir,
                   letters.height + row.height + 2 * kAir};
  const auto beside = [&](int at, int length, int last) {
    return at + kOffCursor + length > last ? at - kOffCursor - length : at + kOffCursor;
  };
  const tRect box = tRect::At(
      {beside(cursor.x, size.width, area.right), beside(cursor.y, size.height, area.bottom)}, size);

  canvas.SetLogicalColor(kSlotLine, kColourHintText);
  canvas.SetLogicalColor(kSlotFill, kColourHintGround);
  canvas.SetLogicalColor(kSlotText, kColourHintText);
  canvas.DrawBox(box, kBoxCallout);
  canvas.SelectFont(kFont);
  canvas.DrawText(box.left + kAir, box.top + kAir, text);
  canvas.SelectIconSet(kMapSymbols);
  int x = box.left + kAir;
  for (const int symbol : symbols) {
    canvas.DrawIcon(x, box.top + letters.height + 2 * kAir, symbol);
    x += tGraphics::GetIconSize(kMapSymbols, symbol).width + kAir;
  }
  canvas.SelectIconSet(0);
  canvas.DrawText(x, box.bottom - kAir, more, kTextBaseline);
}
