#include "pages/map/steering_ring.h"

#include <array>
#include <cmath>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "graphics/graphics.h"

namespace {

constexpr int kLabelFont = 13, kPointFont = 14;
constexpr int kBand = 40;

/** So far along a direction (radians clockwise from the top), and so far to the right of it. */
tScreenPoint Towards(double direction, double along, double across = 0) {
  const double sine = std::sin(direction), cosine = std::cos(direction);
  return {RoundToInt32(along * sine + across * cosine),
          RoundToInt32(across * sine - along * cosine)};
}

tString Label(int degrees) {
  constexpr tDirection kPoints[] = {tDirection::North, tDirection::East, tDirection::South,
                                    tDirection::West};
  if (degrees % 90 == 0) return tString(DirectionLetter(kPoints[degrees / 90]));
  return degrees % 30 == 0 ? IntText(degrees / 10) : tString();
}

void FillRing(tCanvas& canvas, tScreenPoint centre, int inner, int outer, int colour) {
  canvas.SetLogicalColor(kSlotFill, colour);
  // Two that overlap leave no seam.
  canvas.FillRingSector(centre.x, centre.y, inner, outer, 0, 200);
  canvas.FillRingSector(centre.x, centre.y, inner, outer, 180, 20);
}

}  // namespace

tSteeringRing::tSteeringRing(const tRect& window) {
  constexpr int kSmallest = 8;
  const int width = window.Width(), height = window.Height();
  radius = std::min({(width - 6) / 2 - 50,
                     (height - 6) / 2 - tGraphics::GetFontMetrics(kLabelFont).height - 53,
                     (height - 3) * 6 / 10 / 2});
  radius = std::max(radius, kSmallest);
  const int down = (height - 3) / 2 + 3;
  centre = {window.left + (width - 1) / 2, window.top + down};
  captionY = window.top + (down + radius + 62 + height) / 2;
}

void tSteeringRing::DrawGround(tCanvas& canvas, const tSteeringData& data, bool hasTrack) const {
  canvas.SetLogicalColor(kSlotFill, kColourMapFill16);
  canvas.DrawBox(Inside());
  if (!data.leg || !hasTrack) return;
  const double left = EdgeAt(*data.leg, -1), right = EdgeAt(*data.leg, 1);
  canvas.SetLogicalColor(kSlotFill, kColourHighwayScaleGround);
  canvas.BeginPolygon();
  canvas.BeginContour();
  for (const auto& [along, across] : {std::pair(-2, left), {2, left}, {2, right}, {-2, right}}) {
    const tScreenPoint corner = centre + Towards(data.leg->track, along * radius, across);
    canvas.AddPolygonPoint(corner.x, corner.y);
  }
  canvas.ClosePolygon();
  canvas.FillPolygon();
}

double tSteeringRing::EdgeAt(const tSteeringData::tLeg& leg, int side) const {
  return leg.toTrack + side * Inside().Width() / 4.0;
}

void tSteeringRing::DrawHighway(tCanvas& canvas, const tSteeringData& data, bool hasTrack) const {
  constexpr int kScaleFont = 21, kDestinationIcon = 160, kBoatReach = 15;
  constexpr tSize kScaleBox{45, 20};
  if (!data.leg) return;
  const tSteeringData::tLeg& leg = *data.leg;
  const auto drawLine = [&](double across, int colour, int style) {
    if (!hasTrack || std::abs(across) > radius) return false;
    canvas.SetLogicalColor(kSlotLine, colour);
    canvas.DrawLine(centre + Towards(leg.track, -radius, across),
                    centre + Towards(leg.track, radius, across), style);
    return true;
  };
  drawLine(leg.toTrack, kColourHighwayCentre, kLine3);
  canvas.SetLogicalColor(kSlotFill, kColourHighwayScaleGround);
  canvas.SetLogicalColor(kSlotText, kColourHighwayScaleText);
  canvas.SelectFont(tGraphics::FitText(kScaleFont, data.limitText, kScaleBox.width - 4));
  for (const int side : {-1, 1}) {
    const double across = EdgeAt(leg, side);
    if (!drawLine(across, kColourHighwayEdge, side < 0 ? kLineHighwayLeft : kLineHighwayRight))
      continue;
    // Abeam, or so far behind that it leaves the boat free.
    const tRect boat = tRect::At(centre, {1, 1}).Shrunk(-kBoatReach);
    tScreenPoint middle;
    tRect box;
    for (int behind = 0; behind < radius; ++behind) {
      middle = centre + Towards(leg.track, -behind, across);
      box = tRect::At(middle - tScreenPoint(kScaleBox.width / 2, kScaleBox.height / 2), kScaleBox);
      if (box.And(boat).IsEmpty()) break;
    }
    canvas.DrawBox(box, kBoxCallout);
    canvas.DrawText(middle, data.limitText, kTextOnPoint);
  }
  if (!leg.toDestination) return;
  // Straight towards it: along the track alone it would stay ahead of a boat that has passed it.
  canvas.DrawIcon(centre + Towards(leg.bearing, *leg.toDestination), kDestinationIcon, true);
}

void tSteeringRing::Draw(tCanvas& canvas, const tSteeringData& data) const {
  const tRect clip = canvas.ClipRect();
  canvas.SetClipRect(Inside().And(clip));
  FillRing(canvas, centre, radius, radius * 3 / 2, kColourSteeringGround);
  canvas.SetClipRect(clip);

  if (data.leg) {
    constexpr std::array<tScreenPoint, 3> kPointer{{{0, 0}, {18, 18}, {-18, 18}}};
    canvas.SetLogicalColor(kSlotFill, kColourBearingPointer);
    canvas.SetLogicalColor(kSlotLine, kColourBearingPointer2);
    canvas.FillTriangle(kPointer, kTriangleOutlined, CompassDegrees(data.leg->bearing),
                        centre + Towards(data.leg->bearing, radius - 2));
  }
  FillRing(canvas, centre, radius, radius + kBand, kColourSteeringRing);
  canvas.SetLogicalColor(kSlotLine, kColourSteeringRing2);
  for (const int r : {radius, radius + kBand}) canvas.DrawCircle(centre.x, centre.y, r, kCircle3);

  constexpr int kMarks[] = {168, 164, 166, 162, 161, 163, 167, 165};  // clockwise from the top
  for (int i = 0; i < 8; ++i) {
    const double out = (radius + kBand + 3) * (i % 2 == 0 ? 1 : 0.74 * std::numbers::sqrt2);
    canvas.DrawIcon(centre + Towards(i * kPi / 4, out), kMarks[i], true);
  }

  canvas.SetLogicalColor(kSlotText, kColourSteeringLabel);
  canvas.SetLogicalColor(kSlotLine, kColourSteeringLabel);
  for (int degrees = 0; degrees < 360; degrees += 10) {
    constexpr int kMiddle = kBand / 2, kHalfMark = 4;
    const double direction = (degrees - data.ringDegrees) * kRadiansPerDegree;
    const tString label = Label(degrees);
    if (label.IsEmpty()) {
      canvas.DrawLine(centre + Towards(direction, radius + kMiddle - kHalfMark),
                      centre + Towards(direction, radius + kMiddle + kHalfMark), kLine2);
      continue;
    }
    canvas.SelectFont(degrees % 90 == 0 ? kPointFont : kLabelFont);
    canvas.DrawText(centre + Towards(direction, radius + kMiddle), label, kTextOnPoint);
  }
}
