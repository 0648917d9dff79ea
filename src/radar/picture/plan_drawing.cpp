#include "radar/picture/plan_drawing.h"

#include <cmath>

#include "core/geo/circle.h"
#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "radar/picture/echo_picture.h"
#include "radar/picture/readouts.h"

namespace {

constexpr int kRings = 4;  // to the range; a boat off the centre sees more
constexpr int kMostRings = 10;
constexpr std::uint32_t kZoneDashes = 0x0FF00FF0;
constexpr std::uint32_t kMarkerDashes[kRadarMarkers] = {0x0F0F0F0F, 0x0FF00FF0, 0xFFFF0000};

/** By their strength. They do not go through the palette, which a map beside the radar may have taken
 *  over. */
std::array<tPixel, 4> EchoPixels(const tRadarColourScheme& scheme) {
  const auto& colours = RadarPalette(scheme).echoes;
  return {kTransparentPixel, tDisplay::Shown(colours[2]), tDisplay::Shown(colours[1]),
          tDisplay::Shown(colours[0])};
}

struct tPlaces {
  int first, end;
};

/** For each pixel of a side the places of a tEchoPicture that fall on it; where it is enlarged, the
 *  nearest one. */
std::vector<tPlaces> PlacesOnPixels(int side) {
  constexpr int kSide = tEchoPicture::kSide;
  const int spare = std::max(kSide - side, 0);
  std::vector<tPlaces> places(side);
  for (int i = 0; i < side; ++i) {
    const int middle = (2 * i + 1) * kSide;
    places[i] = {(middle - spare) / (2 * side), (middle + spare) / (2 * side) + 1};
  }
  return places;
}

class tPlanDrawing {
 public:
  tPlanDrawing(tCanvas& canvas, const tRadarPlan& plan, const tRadarSight& radar)
      : canvas(canvas), plan(plan), radar(radar), colours(ShownElements(radar.colours)) {}

  void TransmitOffZone() {
    const tRadarInstallation& zone = radar.installation;
    if (zone.silentFrom == zone.silentTo) return;
    UseDashes(kZoneDashes, colours.transmitOffZone);
    canvas.SetColor(kSlotFill, colours.transmitOffZone);
    canvas.FillSector(plan.boat.x, plan.boat.y, 0, 2 * plan.radius,
                      FoldedDegrees(zone.silentFrom - 90), FoldedDegrees(zone.silentTo - 90),
                      plan.centre, plan.radius);
  }

  /** Of several echoes on one pixel the strongest shows, so that no small target is lost. */
  void Echoes() {
    if (!radar.echoes) return;
    const int side = 2 * plan.radius + 1;
    const std::vector<tPlaces> places = PlacesOnPixels(side);
    const std::array<tPixel, 4> colours = EchoPixels(radar.colours);
    std::vector<tPixel> pixels(side);
    for (int y = 0; y < side; ++y) {
      std::array<std::uint8_t, tEchoPicture::kSide> strongest{};
      for (int row = places[y].first; row < places[y].end; ++row) {
        std::ranges::transform(strongest, std::span(radar.echoes.Row(row), strongest.size()),
                               strongest.begin(), std::ranges::max);
      }
      std::ranges::transform(places, pixels.begin(), [&](const tPlaces& at) {
        return colours[*std::max_element(&strongest[at.first], strongest.data() + at.end)];
      });
      canvas.DrawPixmap(plan.centre.x - plan.radius, plan.centre.y - plan.radius + y,
                        tPixmap(pixels.data(), {side, 1}), true);
    }
  }

  void Rings() {
    canvas.SetColor(kSlotLine, colours.rings);
    const int rings = plan.boat == plan.centre ? kRings - 1 : kMostRings;
    for (int ring = 1; ring <= rings; ++ring) Circle(plan.boat, ring * plan.radius / kRings, false);
  }

  void HeadingLine() {
    canvas.SetColor(kSlotLine, colours.headingLine);
    Ray(plan.boat, 0, 0, kEndless, kLine1);
  }

  void GuardZones() {
    for (const tRadarGuardZone& zone : radar.guardZones.zones) {
      if (!zone.on) continue;
      UseDashes(kZoneDashes, colours.guardZones);
      const int from = FoldedDegrees(zone.from);
      const int width = FoldedDegrees(std::int64_t{zone.to} - zone.from);
      const bool isRing = width == 0 && zone.from != zone.to;
      for (const double nm : {zone.innerNm, zone.outerNm}) {
        Arc(Pixels(nm), from, isRing ? 360 : width);
      }
      if (isRing) continue;
      for (const int edge : {from, from + width}) {
        Ray(plan.boat, edge, Pixels(zone.innerNm), Pixels(zone.outerNm), kLinePatterned1);
      }
    }
  }

  void IndexLines() {
    const tRadarParallelIndex& lines = radar.parallelIndex;
    if (!lines.isShown) return;
    canvas.SetColor(kSlotLine, colours.ink);
    for (int i = 0; i < lines.count; ++i) {
      const tScreenPoint through = Towards(plan.boat + tScreenPoint{lines.x, lines.y},
                                           lines.bearing + 90.0, 1.0 * i * lines.spacing);
      Ray(through, lines.bearing, -kEndless, kEndless, kLine1);
    }
  }

  void Markers() {
    for (int i = 0; i < kRadarMarkers; ++i) {
      UseDashes(kMarkerDashes[i], colours.markers);
      if (const tRadarMarker& line = radar.ebls.markers[i]; line.isShown) {
        Ray(Origin(line), line.value, 0, kEndless, kLinePatterned1);
      }
      if (const tRadarMarker& ring = radar.vrms.markers[i]; ring.isShown) {
        Circle(Origin(ring), RoundToInt32(Pixels(ring.value)), true);
      }
    }
  }

  void Rim() {
    canvas.SetColor(kSlotLine, colours.rim);
    canvas.DrawCircle(plan.centre.x, plan.centre.y, plan.radius, kCircleRim);
  }

  void MoveArrows() {
    for (const int bearing : {0, 90, 180, 270}) Arrow(plan.boat, bearing, 20);
  }

  void HeadingMarker(bool withArrows) {
    const tRadarPlan inner{plan.centre, 5 * (plan.radius / 8), plan.boat};
    const tScreenPoint at =
        Towards(plan.boat, 0, std::max(inner.ToRim(plan.boat, 0).value_or(0), 0.0));
    const tSize text = tGraphics::GetTextExtent(kRadarFont, "000");
    if (withArrows) {
      for (const int bearing : {90, 270}) Arrow(at, bearing, text.width * 3 / 4 + 4);
    }
    const tSize size{text.width + 3, text.height + 1};
    canvas.SetColor(kSlotFill, colours.ink);
    canvas.DrawBox(tRect::At(at - tScreenPoint{size.width / 2, size.height / 2}, size));
    canvas.SelectFont(kRadarFont);
    canvas.SetColor(kSlotText, colours.selectedText);
    canvas.DrawText(at, IntText(radar.installation.alignment), kTextOnPoint);
  }

 private:
  static constexpr double kEndless = 1e6;

  double Pixels(double nm) const { return nm / radar.range.nauticalMiles * plan.radius; }
  tScreenPoint Origin(const tRadarMarker& marker) const {
    return plan.boat + tScreenPoint{marker.x, marker.y};
  }

  void UseDashes(std::uint32_t dashes, int colour) {
    canvas.SetFillPattern(dashes, 32);
    canvas.SetColor(kSlotLine, colour);
    canvas.SetColor(kSlotGap, kNoColour);
  }

  // These three draw only what lies inside the rim.

  void Ray(tScreenPoint origin, double bearing, double from, double to, int style) {
    const auto ahead = plan.ToRim(origin, bearing), behind = plan.ToRim(origin, bearing + 180);
    if (!ahead || !behind) return;
    from = std::max(from, -*behind);
    to = std::min(to, *ahead);
    if (from < to)
      canvas.DrawLine(Towards(origin, bearing, from), Towards(origin, bearing, to), style);
  }

  void Circle(tScreenPoint middle, int radius, bool isDashed) {
    if (radius < 1 || radius > 4 * plan.radius) return;
    const tScreenPoint inwards = plan.centre - middle;
    if (std::hypot(inwards.x, inwards.y) + radius <= plan.radius) {
      return canvas.DrawCircle(middle.x, middle.y, radius, isDashed ? kCirclePatterned : kCircle1);
    }
    tPlanePoint ends[2];
    const tCircle ring{{middle.x, middle.y}, radius};
    const tCircle rim{{plan.centre.x, plan.centre.y}, plan.radius};
    if (IntersectCircles(ring, rim, ends) != tCirclesMeet::Cross) return;
    // Clockwise from the first end, the arc has to pass the side of the picture's centre.
    if ((ends[0].x - middle.x) * inwards.y < (ends[0].y - middle.y) * inwards.x) {
      std::swap(ends[0], ends[1]);
    }
    canvas.DrawArc(middle.x, middle.y, ends[0].x, ends[0].y, ends[1].x, ends[1].y,
                   isDashed ? kLinePatterned1 : kLine1);
  }

  /** About the boat. */
  void Arc(double radius, int from, int degrees) {
    const auto at = [&](int degree) { return Towards(plan.boat, from + degree, radius); };
    for (int first = 0; first < degrees; ++first) {
      int last = first;
      while (last < degrees && last - first < 180 && plan.Contains(at(last + 1))) ++last;
      const tScreenPoint a = at(first), b = at(last);
      if (a == b || !plan.Contains(a)) continue;
      canvas.DrawArc(plan.boat.x, plan.boat.y, a.x, a.y, b.x, b.y, kLinePatterned1);
      first = last - 1;
    }
  }

  void Arrow(tScreenPoint from, int bearing, int distance) {
    static constexpr tScreenPoint kHead[] = {{-5, 3}, {0, -8}, {5, 3}};
    canvas.SetColor(kSlotFill, colours.ink);
    canvas.SetColor(kSlotBevelOuterLight, colours.ink);
    canvas.FillTriangle(kHead, kTriangleRimmed, bearing, Towards(from, bearing, distance));
  }

  tCanvas& canvas;
  const tRadarPlan& plan;
  const tRadarSight& radar;
  const tRadarElementColours& colours;
};

}  // namespace

void DrawRadarPlan(tCanvas& canvas, const tRect& box, const tRadarSight& radar,
                   tBearingScale& scale, const tRadarHandles& handles) {
  const tRadarElementColours& colours = ShownElements(radar.colours);
  canvas.SetColor(kSlotFill, colours.ground);
  canvas.DrawBox(box);
  const tRadarPlan plan = tRadarPlan::In(box, radar.range);
  if (plan.radius < 1) return;

  tPlanDrawing draw(canvas, plan, radar);
  draw.TransmitOffZone();
  draw.Echoes();
  draw.Rings();
  scale.Draw(canvas, plan, colours, RadarTextPlaces(box, radar));
  draw.HeadingLine();
  draw.GuardZones();
  draw.IndexLines();
  draw.Markers();
  draw.Rim();
  if (handles.moveArrows) draw.MoveArrows();
  if (handles.headingMarker) draw.HeadingMarker(handles.headingArrows);
}
