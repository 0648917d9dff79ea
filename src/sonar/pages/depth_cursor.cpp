#include "sonar/pages/depth_cursor.h"

#include <algorithm>

#include "core/geo/position_format.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "graphics/graphics.h"
#include "n2k/devices/sharing.h"
#include "nav/new_waypoint.h"
#include "services/sensors/sonar_member.h"
#include "sonar/sonar_manager.h"
#include "userdata/data_storage_proxy.h"

namespace {

constexpr int kTagFont = 19;
constexpr int kValueFont = 29;
constexpr int kWordFont = 12;
constexpr int kMargin = 4;

struct tColumnInfo {
  tColumnNumber number = 0;
  tReading depth;
  std::optional<tMercatorPoint> position;
};

/** Where a real boat was, it was not as deep as on a chart that is made up. */
tColumnInfo GetColumnInfo(tFrequency frequency, int beforeNewest) {
  const bool hasDepth = SonarMember().IsChartsDepthShown();
  const tSonarSight sonar = Sonar().Look(frequency);
  const tColumnNumber number = sonar.channel.history.Newest() - beforeNewest;
  const tSonarColumn* column = sonar.channel.history.At(number);
  if (!column) return {};
  return {number, hasDepth ? column->depth : tReading(), column->position};
}

tString PositionText(const tMercatorPoint& position) {
  const auto lines =
      tPositionFormat(kPositionSettings.Load()).FormatPositionTwoLines(tLatLon(position));
  return lines[0] + "\n" + lines[1];
}

}  // namespace

void DrawDepthCursor(tCanvas& canvas, const tRect& panel, tScreenPoint at, double depth) {
  const tRect inside = panel.Shrunk(2);
  canvas.SetLogicalColor(kSlotFill, kColourDepthCursor);
  canvas.DrawBox(at.x, inside.top, at.x + 1, inside.bottom);
  canvas.DrawBox(inside.left, at.y, inside.right, at.y + 1);
  canvas.SetLogicalColor(kSlotFill, kColourWindow);

  const tString text = FormatDoubleFitted(depth, 4, 2);
  const tSize size = tGraphics::GetTextExtent(kTagFont, text);
  const tRect tag{inside.right - size.width - 2 * kMargin - 1, at.y - size.height / 2 - kMargin,
                  inside.right, at.y + size.height / 2 + kMargin + 1};
  canvas.DrawBox(tag, kBoxRaised);
  canvas.SelectFont(kTagFont);
  canvas.DrawText((tag.left + tag.right + 1) / 2, at.y, text, kTextOnPoint);
}

void DrawColumnInfo(tCanvas& canvas, const tRect& page, int x, tFrequency frequency, int column,
                    const tDepthScale& scale) {
  const tColumnInfo info = GetColumnInfo(frequency, column);
  if (!info.position && !info.depth.isValid) return;
  const tString position = info.position ? PositionText(*info.position) : tString();
  const std::pair<int, tString> depthLine[] = {
      {kWordFont, Tr("Depth")},
      {kValueFont, DecimalText(scale.Shown(info.depth.value), 1)},
      {kWordFont, Tr(kUnitSettings.Load().Depth().name)}};

  tSize size = info.position ? tGraphics::GetTextExtent(kValueFont, position) : tSize();
  if (info.depth.isValid) {
    int width = 0;
    for (const auto& [font, text] : depthLine) {
      width += tGraphics::GetTextExtent(font, text).width + kMargin;
    }
    size = {std::max(size.width, width),
            size.height + tGraphics::GetFontMetrics(kValueFont).height + kMargin};
  }
  size = {size.width + 2 * kMargin, size.height + 2 * kMargin};
  const tRect box =
      tRect::At({std::min(x, page.right + 1 - size.width), page.bottom + 1 - size.height}, size);

  canvas.DrawBox(box, kBoxRaised);
  canvas.SelectFont(kValueFont);
  canvas.DrawText(box.left + kMargin, box.top + kMargin, position);
  if (!info.depth.isValid) return;
  for (int left = box.left + kMargin; const auto& [font, text] : depthLine) {
    canvas.SelectFont(font);
    canvas.DrawText(left, box.bottom - 2 * kMargin, text, kTextBaseline);
    left += tGraphics::GetTextExtent(font, text).width + kMargin;
  }
}

std::optional<tStoreResult> MarkWaypointAtColumn(tFrequency frequency, int column,
                                                 const tDepthScale& scale,
                                                 std::optional<double> depth) {
  const tColumnInfo info = GetColumnInfo(frequency, column);
  if (!info.position) return std::nullopt;
  if (!depth && info.depth.isValid) depth = scale.Shown(info.depth.value);
  tWaypoint waypoint = NewWaypoint(*info.position);
  const bool hasDepth = depth && SonarMember().IsChartsDepthShown();
  if (hasDepth) waypoint.depth = static_cast<float>(*depth / scale.factor);

  int id = kNoItem;
  const tStoreResult result = tDataStorageProxy()->AddWaypoint(waypoint, id);
  if (result != kStored) return result;
  ShareWaypoint(waypoint);
  Sonar().AddWaypointMark(frequency,
                          {info.number, static_cast<float>(scale.Feet(depth.value_or(scale.top))),
                           waypoint.name, waypoint.symbol});
  return result;
}
