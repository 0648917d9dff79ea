#include "graphics/callout.h"

#include <limits>
#include <optional>

#include "core/text/string.h"
#include "graphics/colours.h"
#include "graphics/graphics.h"

namespace {

constexpr int kLongestLine = 394;
constexpr int kMargin = 3;  // frame and a little air
constexpr tSize kScreen{800, 600};

/** The text's lines and the size of the box around them. */
bool Wrap(const tRef<tCanvas>& canvas, int font, const tString& text, tString& lines, tSize& box) {
  if (!canvas || canvas->GetSize().IsEmpty()) return false;
  if (!tGraphics::WrapText(font, text, kLongestLine, lines, box)) return false;
  box = {box.width + 2 * kMargin, box.height + 2 * kMargin};
  return true;
}

void DrawFramedText(tCanvas& canvas, const tString& text, int font, const tRect& box) {
  canvas.SetClipRect(box);
  canvas.SelectFont(font);
  canvas.SetLogicalColor(kSlotLine, kColourHintText);
  canvas.SetLogicalColor(kSlotFill, kColourHintGround);
  canvas.SetLogicalColor(kSlotText, kColourHintText);
  canvas.DrawBox(box, kBoxCallout);
  canvas.DrawText(box.left + kMargin, box.top + kMargin, text);
  canvas.SetLogicalColor(kSlotText, kColourText);
  canvas.SetLogicalColor(kSlotFill, kColourWindow);
}

}  // namespace

bool DrawTextCallout(const tRef<tCanvas>& canvas, const tString& text, const tRect& anchor,
                     int font) {
  if (anchor.IsEmpty() || !tRect{0, 0, kScreen.width - 1, kScreen.height - 1}.Contains(anchor)) {
    return false;
  }
  if (text.IsEmpty()) return true;
  tString lines;
  tSize size;
  if (!Wrap(canvas, font, text, lines, size)) return false;
  const tSize surface = canvas->GetSize();

  int left = anchor.right + 1;
  if (left + size.width > surface.width) left = surface.width - size.width;
  int top = anchor.top - size.height;
  if (top < 0) top = anchor.bottom + 1;
  if (left < 0 || top + size.height > surface.height) return false;
  DrawFramedText(*canvas, lines, font, tRect::At({left, top}, size));
  return true;
}

bool DrawTextCallout(const tRef<tCanvas>& canvas, const tString& text,
                     std::span<const tRect> anchors, std::span<const tRect> keptFree) {
  constexpr int kFont = 12;
  tString lines;
  tSize size;
  if (text.IsEmpty()) return true;
  if (!Wrap(canvas, kFont, text, lines, size)) return false;
  const int lastLeft = canvas->GetSize().width - size.width;
  const int lastTop = canvas->GetSize().height - size.height;

  std::optional<tRect> best;
  int leastCovered = std::numeric_limits<int>::max();
  for (const tRect& anchor : anchors) {
    const int left = std::clamp(anchor.left, 0, std::max(lastLeft, 0));
    const int top = std::clamp(anchor.top, 0, std::max(lastTop, 0));
    for (const tScreenPoint corner : {tScreenPoint{left, anchor.top - size.height},
                                      {left, anchor.bottom + 1},
                                      {anchor.right + 1, top},
                                      {anchor.left - size.width, top}}) {
      if (corner.x < 0 || corner.y < 0 || corner.x > lastLeft || corner.y > lastTop) continue;
      const tRect box = tRect::At(corner, size);
      int covered = 0;
      for (const tRect& area : keptFree) {
        const tRect both = area.And(box);
        if (!both.IsEmpty()) covered += both.Width() * both.Height();
      }
      if (covered >= leastCovered) continue;
      leastCovered = covered;
      best = box;
    }
  }
  if (best) DrawFramedText(*canvas, lines, kFont, *best);
  return best.has_value();
}

bool DrawTextCalloutAt(const tRef<tCanvas>& canvas, const tString& text, int x, int y) {
  constexpr int kFont = 12;
  if (text.IsEmpty()) return true;
  tString lines;
  tSize size;
  if (!Wrap(canvas, kFont, text, lines, size)) return false;
  const tSize surface = canvas->GetSize();

  const int left = std::max(Near(x) - size.width / 2, 0);
  const int top = std::min(Near(y), surface.height - size.height);
  if (top < 0) return false;
  DrawFramedText(*canvas, lines, kFont, tRect::At({left, top}, size));
  return true;
}
