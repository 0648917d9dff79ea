#include <cmath>
#include <numbers>

#include "graphics/canvas.h"
#include "graphics/figure.h"
#include "graphics/stroke.h"

namespace {

enum class tKind { Plain, Patterned, Wide, Dotted, WidePatterned, Ticked, Doubled, Edge };

struct tLineLook {
  tKind kind;
  int width;  // of an Edge: the side its rim lies on
};

constexpr tLineLook kLineLooks[] = {
    {tKind::Plain, 1},         {tKind::Plain, 2},     {tKind::Plain, 3},     {tKind::Plain, 4},
    {tKind::Patterned, 1},     {tKind::Patterned, 2}, {tKind::Patterned, 3}, {tKind::Patterned, 4},
    {tKind::Wide, 0},          {tKind::Dotted, 0},    {tKind::Dotted, 0},    {tKind::Dotted, 0},
    {tKind::WidePatterned, 0}, {tKind::Ticked, 1},    {tKind::Doubled, 1},   {tKind::Plain, 1},
    {tKind::Plain, 1},         {tKind::Edge, -1},     {tKind::Edge, 1},
};
constexpr int kLineStyles = sizeof kLineLooks / sizeof *kLineLooks;

struct tSegment {
  double x1, y1, x2, y2;

  double Length() const { return std::hypot(x2 - x1, y2 - y1); }
  tSegment Part(double from, double to) const {
    const double length = Length();
    const double dx = length > 0 ? (x2 - x1) / length : 0;
    const double dy = length > 0 ? (y2 - y1) / length : 0;
    return {x1 + dx * from, y1 + dy * from, x1 + dx * to, y1 + dy * to};
  }
  /** The same line further to the right of its direction. */
  tSegment Beside(double distance) const {
    const double length = Length();
    if (length == 0) return *this;
    const double dx = -(y2 - y1) / length * distance;
    const double dy = (x2 - x1) / length * distance;
    return {x1 + dx, y1 + dy, x2 + dx, y2 + dy};
  }
};

/** Calls mark(distance from the start) every `spacing` pixels, counted on over segments. */
template <class F>
void ForEachMark(double length, int spacing, double& travelled, F mark) {
  const double since = std::fmod(travelled, spacing);
  for (double at = since > 0 ? spacing - since : 0; at < length; at += spacing) mark(at);
  travelled = std::fmod(travelled + length, spacing);
}

/** The part of a segment near the clip rectangle: work stays in bounds for far-off end points. */
bool CutToSurroundings(tSegment& s, const tRect& clip, double margin) {
  double from = 0, to = 1;
  const auto keep = [&](double start, double delta, double low, double high) {
    if (delta == 0) return start >= low && start <= high;
    double a = (low - start) / delta, b = (high - start) / delta;
    if (a > b) std::swap(a, b);
    from = std::max(from, a);
    to = std::min(to, b);
    return from <= to;
  };
  const double dx = s.x2 - s.x1, dy = s.y2 - s.y1;
  if (!keep(s.x1, dx, clip.left - margin, clip.right + margin)) return false;
  if (!keep(s.y1, dy, clip.top - margin, clip.bottom + margin)) return false;
  s = {s.x1 + dx * from, s.y1 + dy * from, s.x1 + dx * to, s.y1 + dy * to};
  return true;
}

void FillWide(const tRaster& raster, const tSegment& s, double width, tPixel colour,
              bool roundEnds) {
  const double r = width / 2;
  const double heading = std::atan2(s.y2 - s.y1, s.x2 - s.x1);
  constexpr double kQuarter = std::numbers::pi / 2;
  tFigure figure;
  if (roundEnds) {
    figure.AddArc(s.x2, s.y2, r, r, heading - kQuarter, heading + kQuarter);
    figure.AddArc(s.x1, s.y1, r, r, heading + kQuarter, heading + 3 * kQuarter);
  } else {
    const tSegment left = s.Beside(-r), right = s.Beside(r);
    figure.Add(left.x1, left.y1);
    figure.Add(left.x2, left.y2);
    figure.Add(right.x2, right.y2);
    figure.Add(right.x1, right.y1);
  }
  figure.Fill(raster, colour);
}

void FillWidePatterned(const tRaster& raster, const tSegment& s, int width, tPixel colour,
                       tPixel gap, tLinePattern& pattern) {
  // A bit grows with the width, so that dashes stay dashes.
  const int unit = std::max(1, width / 4);
  const double length = s.Length();
  const double start = pattern.travelled;
  const auto bitAt = [&](int bit) { return pattern.bits >> (bit % pattern.length) & 1; };
  int bit = static_cast<int>(start / unit);
  for (double from = 0; from < length;) {
    const auto set = bitAt(bit);
    const bool goesOn = from == 0 && bitAt(bit + pattern.length - 1) == set;
    do ++bit;
    while (bit * unit - start < length && bitAt(bit) == set);
    const double to = bit * unit - start;
    // Where a dash runs over a joint its pieces overlap: two soft edges would show the ground.
    if (set || gap != kTransparentPixel) {
      const tSegment dash = s.Part(goesOn ? -1 : from, std::min(to, length + 1));
      FillWide(raster, dash, width, set ? colour : gap, false);
    }
    from = to;
  }
  pattern.travelled = std::fmod(start + length, pattern.length * unit);
}

void DrawThin(const tRaster& raster, const tSegment& s, int width, tPixel colour) {
  const auto at = [](double v) { return static_cast<int>(std::lround(v)); };
  DrawStroke(raster, at(s.x1), at(s.y1), at(s.x2), at(s.y2), {width, colour});
}

}  // namespace

void tCanvas::DrawLine(int x1, int y1, int x2, int y2, int style, int width) {
  if (!state) return;
  tLineLook look = style >= 0 && style < kLineStyles ? kLineLooks[style] : kLineLooks[0];
  if (look.kind == tKind::Plain && width > 4) look.kind = tKind::Wide;
  const tRaster raster = state->Raster();
  const tPixel colour = state->Colour(kSlotLine);
  const tPixel gap = state->Colour(kSlotGap);
  tLinePattern& pattern = state->settings.pattern;

  if (look.kind == tKind::Plain || look.kind == tKind::Patterned) {
    const bool patterned = look.kind == tKind::Patterned;
    const int wide = width > 1 ? std::min(width, 4) : look.width;
    DrawStroke(raster, x1, y1, x2, y2, {wide, colour, gap, patterned ? &pattern : nullptr});
    return;
  }

  const int scale = width > 1 ? width : state->lineScale;
  tSegment s{double(x1), double(y1), double(x2), double(y2)};
  if (!CutToSurroundings(s, raster.clip, 2.0 * scale + 8)) return;
  switch (look.kind) {
    case tKind::Wide:
      FillWide(raster, s, scale, colour, true);
      break;
    case tKind::WidePatterned:
      FillWidePatterned(raster, s, width > 1 ? width : 2 * scale, colour, gap, pattern);
      break;
    case tKind::Dotted:
      ForEachMark(s.Length(), std::max(state->lineExtent, 4), pattern.travelled, [&](double at) {
        const tSegment dot = s.Part(at, at);
        FillWide(raster, dot, std::max(scale, 2), colour, true);
      });
      break;
    case tKind::Ticked:
      DrawThin(raster, s, look.width, colour);
      ForEachMark(s.Length(), 3 * scale + 3, pattern.travelled, [&](double at) {
        const tSegment here = s.Part(at, at + 1);
        const tSegment left = here.Beside(-scale), right = here.Beside(scale);
        DrawThin(raster, {left.x1, left.y1, right.x1, right.y1}, 1, colour);
      });
      break;
    case tKind::Doubled:
      DrawThin(raster, s.Beside(-0.5 * scale), look.width, colour);
      DrawThin(raster, s.Beside(0.5 * scale), look.width, colour);
      break;
    case tKind::Edge:
      DrawThin(raster, s.Beside(2 * look.width), 2, state->Colour(kSlotFill));
      DrawThin(raster, s, 3, colour);
      break;
    default:
      break;
  }
}

void tCanvas::SetPixel(int x, int y) {
  if (state) state->Raster().Set(x, y, state->Colour(kSlotLine));
}

void tCanvas::DrawHLine(int x1, int y, int x2) {
  if (state) state->Raster().Row(y, std::min(x1, x2), std::max(x1, x2), state->Colour(kSlotLine));
}

void tCanvas::DrawVLine(int x, int y1, int y2) {
  if (!state) return;
  state->Raster().Column(x, std::min(y1, y2), std::max(y1, y2), state->Colour(kSlotLine));
}

void tCanvas::DrawCenteredBarLine(int x1, int y, int x2, int x3) {
  if (!state || x3 < x1) return;
  const tRaster raster = state->Raster();
  x1 = Near(x1);
  x2 = Near(x2);
  x3 = Near(x3);
  const int length = std::clamp(x2 - x1, 0, x3 - x1 + 1);
  const int from = x1 + (x3 - x1 + 1 - length) / 2;
  const tPixel ground = state->Colour(kSlotFill);
  raster.Row(y, x1, from - 1, ground);
  raster.Row(y, from, from + length - 1, state->Colour(kSlotLine));
  raster.Row(y, from + length, x3, ground);
}
