#include "instruments/gauges/slider_gauge.h"

#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "services/eventgen/event_generator.h"

namespace {

constexpr int kCaptionFont = 11;
constexpr int kLamps = 20;
constexpr int kLampGap = 3;
constexpr int kMarks = 10;
constexpr int kMarkLength = 5;
constexpr int kSmallestKnob = 10;

/** From a helm. */
bool IsReadable(int font) {
  constexpr int kSmallestFont = 9;
  return tGraphics::GetFontMetrics(font).height >= tGraphics::GetFontMetrics(kSmallestFont).height;
}

struct tBarColours {
  int bar, ground;
};

tBarColours ColoursOf(const tDialInfo& info) {
  if (tDisplay::IsNight()) return {kColourSubdued, kColourPage};
  switch (info.colorscheme) {
    case tGaugeColours::Black:
      return {kColourPaper, kColourInk};
    case tGaugeColours::Red:
      return {kColourRouteLeg, kColourPaper};
    case tGaugeColours::Green:
      return {kColourGrid, kColourPaper};
    case tGaugeColours::White:
      return {kColourInk, kColourPaper};
    default:
      return {kColourSelectedGround, kColourPaper};
  }
}

}  // namespace

/** The inside of the bar, measured from the end at which it begins to fill. */
class tSliderGauge::tTrack {
 public:
  tTrack(const tRect& inside, tFillDirection direction) : inside(inside), direction(direction) {}

  int Length() const { return IsUpright(direction) ? inside.Height() : inside.Width(); }
  int Thickness() const { return IsUpright(direction) ? inside.Width() : inside.Height(); }

  /** A piece of it, so far from its two long sides. */
  tRect Piece(int from, int length, int margin = 0) const {
    return Piece(from, length, margin, margin);
  }
  tRect Piece(int from, int length, int firstMargin, int secondMargin) const {
    const bool isBackwards =
        direction == tFillDirection::BottomToTop || direction == tFillDirection::RightToLeft;
    const int first = isBackwards ? Length() - from - length : from;
    if (IsUpright(direction)) {
      return {inside.left + firstMargin, inside.top + first, inside.right - secondMargin,
              inside.top + first + length - 1};
    }
    return {inside.left + first, inside.top + firstMargin, inside.left + first + length - 1,
            inside.bottom - secondMargin};
  }

 private:
  tRect inside;
  tFillDirection direction;
};

void tSliderGauge::SetUp(const tDialInfo& settings, tSize newSize, const tString& newCaption) {
  if (info == settings && size == newSize && caption == newCaption) return;
  info = settings;
  size = newSize;
  caption = newCaption;
  fittedCaption = {};
  if (!caption.IsEmpty()) {
    fittedCaption =
        FitLine(caption, tGraphics::FitText(kCaptionFont, caption, size.width), size.width);
  }
  figure = {};
  hasRoomForUnit = true;
}

int tSliderGauge::Percent() const {
  if (value >= info.maxValue) return 100;
  if (!(value > info.minValue)) return 0;
  return static_cast<int>((*value - info.minValue) * 100 / (double(info.maxValue) - info.minValue));
}

int tSliderGauge::BarColour() const {
  // What is beyond the scale's end is in the zone that ends there.
  const double shown =
      std::max<double>(std::min<double>(value.value_or(0), info.maxValue), info.minValue);
  const auto isIn = [&](int lower, int upper) {
    return info.zones[lower].Holds(shown) || info.zones[upper].Holds(shown);
  };
  if (isIn(kLowerMajorZone, kUpperMajorZone)) return kColourCourse;
  if (isIn(kLowerMinorZone, kUpperMinorZone)) return kColourHintGround;
  return ColoursOf(info).bar;
}

void tSliderGauge::Paint(tCanvas& canvas, tScreenPoint corner, bool isValid) {
  tRect bar = tRect::At(corner, size);
  const tRect seen = canvas.ClipRect().And(bar);
  if (seen.IsEmpty()) return;
  canvas.PushState();
  canvas.SetClipRect(seen);
  canvas.SetLogicalColor(kSlotText, kColourText);
  canvas.SetLogicalColor(kSlotTextOutline, kColourTextOutline);

  if (!caption.IsEmpty()) {
    canvas.SelectFont(fittedCaption.font);
    canvas.DrawText(bar.left + size.width / 2, bar.bottom, fittedCaption.text,
                    kTextCentred | kTextBottom | kTextOutlined);
    // Bars that stand side by side end on one line, however small their captions have become.
    bar.bottom -= tGraphics::GetFontMetrics(kCaptionFont).height + 3;
  }
  if (info.showbezel) {
    canvas.SetLogicalColor(kSlotFill, kColourWindow);
    canvas.DrawBox(bar, kBoxRaised);
    bar = bar.Shrunk(std::min(bar.Width(), bar.Height()) < 50 ? 3 : 7);
  }
  bar.bottom = std::max(bar.bottom, bar.top + 4);
  canvas.SetLogicalColor(kSlotFill, ColoursOf(info).ground);
  canvas.DrawBox(bar, kBoxSunken);
  bar = bar.Shrunk(2);

  if (!bar.IsEmpty() && value && (isValid || EventGenerator().listeners.BlinkPhase())) {
    const tTrack track(bar, static_cast<tFillDirection>(info.needledir));
    tRect underFigure = bar;
    canvas.SetLogicalColor(kSlotFill, BarColour());
    if (const auto style = static_cast<tBarStyle>(info.needletype); style == tBarStyle::Led) {
      DrawLamps(canvas, track);
    } else if (style == tBarStyle::Knob) {
      underFigure = DrawKnob(canvas, track);
    } else if (const int filled = Percent() * track.Length() / 100; filled > 0) {
      canvas.DrawBox(track.Piece(0, filled));
    }
    if (info.showticks) DrawFigure(canvas, bar, underFigure);
  }
  canvas.PopState();
}

void tSliderGauge::DrawLamps(tCanvas& canvas, const tTrack& track) const {
  const int pitch = std::max((track.Length() + kLampGap) / kLamps, kLampGap + 1);
  const int margin = std::min(kLampGap, (track.Thickness() - 1) / 2);
  const int lamps = (track.Length() - kLampGap) / pitch;
  for (int lamp = 0; lamp < Percent() * lamps / 100; ++lamp) {
    canvas.DrawBox(track.Piece(kLampGap + lamp * pitch, pitch - kLampGap, margin));
  }
}

tRect tSliderGauge::DrawKnob(tCanvas& canvas, const tTrack& track) const {
  canvas.SetLogicalColor(kSlotFill, ColoursOf(info).bar);
  const int beyondMark = std::max(track.Thickness() - 1 - kMarkLength, track.Thickness() / 2);
  for (int mark = 1; mark <= kMarks; ++mark) {
    const int at = track.Length() * mark / (kMarks + 1);
    canvas.DrawBox(track.Piece(at, 1, 1, beyondMark));
    canvas.DrawBox(track.Piece(at, 1, beyondMark, 1));
  }
  const int length = info.showticks ? std::max(kSmallestKnob, track.Length() / 10) : kSmallestKnob;
  const tRect knob = track.Piece(Percent() * (track.Length() - length) / 100, length);
  canvas.SetLogicalColor(kSlotFill, BarColour());
  canvas.DrawBox(knob, kBoxRaised);
  return knob;
}

void tSliderGauge::DrawFigure(tCanvas& canvas, const tRect& bar, const tRect& on) {
  const auto fit = [&](const tString& text, const tString& unit) {
    const tString longest = IntText(info.maxValue) + unit;
    const int height = std::clamp(bar.Height() / 2, std::min(bar.Height(), 14), 33);
    const int font = tGraphics::FitTextFont(text.Length() > longest.Length() ? text : longest,
                                            height, {bar.Width() - 4, height});
    figure = {text, font, tGraphics::GetTextExtent(font, text)};
  };
  tString text = hasRoomForUnit && info.showunits ? number + info.unitstext : number;
  // Digits are equally wide, so only more of them ask for another font. It stays, for a calm picture.
  if (text.Length() > figure.text.Length()) {
    fit(text, info.unitstext);
    hasRoomForUnit = figure.size.width <= bar.Width() && IsReadable(figure.font);
    if (!hasRoomForUnit) fit(text = number, {});
  }

  const auto inside = [](int middle, int first, int last, int extent) {
    return std::max(std::min(middle, last - extent / 2), first + extent / 2);
  };
  const int x = inside((on.left + on.right + 1) / 2, bar.left, bar.right, figure.size.width + 4);
  const int y = inside((on.top + on.bottom + 1) / 2, bar.top, bar.bottom, figure.size.height);
  // On a plate of its own it is read alike where the bar is full and where it is empty.
  const tSize half{figure.size.width / 2 + 2, figure.size.height * 2 / 5};
  canvas.SetLogicalColor(kSlotFill, kColourPage);
  canvas.DrawBox(x - half.width, y - half.height, x + half.width, y + half.height);
  canvas.SelectFont(figure.font);
  canvas.DrawText(x, y, text, kTextOnPoint);
}
