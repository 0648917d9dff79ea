#include "map/plotter/point_drawing.h"

#include "core/geo/great_circle.h"
#include "core/kernel_lock.h"
#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "kernel/host/device_model.h"
#include "nav/present.h"
#include "radar/radar_target.h"
#include "ui/toolkit/distance_text.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/user_symbols.h"

namespace {

constexpr int kLabelFont = 11;
constexpr int kLineHeight = 14;
constexpr int kUnderSymbol = kTextOutlined | kTextRowTop | kTextCentred;
constexpr int kOnPlace = kTextOutlined | kTextMiddle | kTextCentred;

}  // namespace

int MetresPerPixelForDetails() { return GetProductBrand() == tBrand::Altavane ? 5000 : 1000; }

tWaypointMarker::tWaypointMarker(const tMapLayers& layers, const tViewTransform& view)
    : showsSymbol(layers.symbols) {
  const bool isClose = view.metresPerPixel < MetresPerPixelForDetails();
  showsName = layers.names && isClose;
  showsDistance = layers.distances && isClose;
  if (!showsDistance) return;
  boat = PresentNow().nav.fix.Position();
  units = kUnitSettings.Load();
}

tString tWaypointMarker::DistanceText(const tWaypoint& waypoint) const {
  const tLatLon to(waypoint.position);
  const double miles = GreatCircleDistanceNm(boat.lat, boat.lon, to.lat, to.lon);
  return FormatDistance(units.Distance().Shown(miles)) + Tr(units.Distance().name);
}

void tWaypointMarker::Draw(tCanvas& canvas, tScreenPoint at, const tWaypoint& waypoint,
                           bool outlined) const {
  if (showsSymbol) {
    canvas.DrawIcon(at, waypoint.symbol ? waypoint.symbol : tWaypoint::kDefaultSymbol, true,
                    outlined);
    at.y += kLineHeight;
  }
  const int flags = showsSymbol ? kUnderSymbol : kOnPlace;
  canvas.SelectFont(kLabelFont);
  if (showsName) {
    constexpr int kNameWidth = 140;  // some 20 letters
    tString name;
    tSize size;
    tGraphics::WrapText(kLabelFont, waypoint.name, kNameWidth, name, size);
    canvas.DrawText(at, name, flags);
    const int more = size.height - tGraphics::GetFontMetrics(kLabelFont).height;
    at.y += kLineHeight + (showsSymbol ? more : more / 2);
  }
  if (showsDistance) canvas.DrawText(at, DistanceText(waypoint), flags);
}

void tWaypointMarker::Draw(tLayerDrawRequest& request, const tWaypoint& waypoint) const {
  KernelSafePoint();
  if (const auto at = request.view.WorldToScreenIfNear(waypoint.position)) {
    Draw(request.canvas, *at, waypoint);
  }
}

void tWaypointMarker::DrawMapPlace(tLayerDrawRequest& request, const tMercatorPoint& position,
                                   const tString& name) const {
  tWaypoint place;
  place.position = position;
  place.name = name;
  place.symbol = kMapObjectSymbol;
  Draw(request, place);
}

void DrawTargetMarker(tCanvas& canvas, tScreenPoint at, const tString& name, int symbol,
                      bool outlined) {
  canvas.SelectFont(kLabelFont);
  canvas.DrawIcon(at, symbol, true, outlined);
  canvas.DrawText(at.x, at.y + kLineHeight, name, kUnderSymbol);
}

void DrawIcons(tLayerDrawRequest& request) {
  if (!request.layers.icons) return;
  const tDataStorageProxy store;
  for (int i = 0; const auto icon = store->GetIcon(i); ++i) {
    request.DrawSymbol(icon->position, icon->symbol);
  }
}

void DrawWaypoints(tLayerDrawRequest& request) {
  const tDataStorageProxy store;
  const tWaypointMarker marker(request.layers, request.view);
  tMapLayers callLayers = request.layers;
  callLayers.symbols = callLayers.names = true;
  const tWaypointMarker callMarker(callLayers, request.view);
  for (int i = 0, count = store->GetWaypointCount(); i < count; ++i) {
    const auto waypoint = store->GetWaypoint(store->GetWaypointAt(i));
    if (!waypoint || waypoint->kind != tWaypointKind::User) continue;
    if (waypoint->IsCall()) {
      callMarker.Draw(request, *waypoint);
    } else if (request.layers.waypoints) {
      marker.Draw(request, *waypoint);
    }
  }
}

void DrawListedWaypoints(tLayerDrawRequest& request, std::span<const int> waypoints) {
  const tWaypointMarker marker(request.layers, request.view);
  for (const int id : waypoints) {
    if (const auto waypoint = tDataStorageProxy()->GetWaypoint(id)) marker.Draw(request, *waypoint);
  }
}

void DrawRadarTargets(tLayerDrawRequest& request) {
  for (const tRadarTarget& target : RadarOnMap().GetTargets()) {
    KernelSafePoint();
    const tMercatorPoint& position = target.Position();
    request.canvas.SetColor(kSlotLine, target.colour);
    request.canvas.SetColor(kSlotFill, target.colour);
    for (int i = target.oldest; i != target.newest;) {
      const tMercatorPoint& from = target.track.at(i);
      i = (i + 1) % tRadarTarget::kTrackPoints;
      request.DrawSegment(from, target.track[i], kLine2);
    }
    if (const auto at = request.view.WorldToScreenIfNear(position)) {
      DrawTargetMarker(request.canvas, *at, target.name, target.symbol);
    }
  }
}
