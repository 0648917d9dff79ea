#include "map/plotter/plotter.h"

#include <algorithm>
#include <mutex>

#include "kernel/component_server.h"
#include "map/database/info_record.h"
#include "map/database/map_database.h"
#include "map/database/view_raster.h"
#include "map/plotter/image_overlay.h"
#include "map/plotter/point_drawing.h"
#include "map/plotter/position_grid.h"
#include "map/plotter/route_drawing.h"
#include "map/plotter/trail_layer.h"
#include "radar/radar_target.h"
#include "storage/flash_proxy.h"

namespace {

void DrawRadarPicture(tLayerDrawRequest& request) {
  const auto picture = RadarOnMap().GetMapPicture();
  if (!picture) return;
  DrawGreyRaster(request.canvas, request.view,
                 {picture->place, {picture->width, picture->height}, picture->samples});
}

void DrawImageOverlays(tLayerDrawRequest& request) {
  for (const auto& overlay : Plotter().GetOverlays()) overlay->Draw(request.canvas, request.view);
}

bool ShowsChart(int window) {
  tMapViewSlot& slot = MapDatabase().Slot(window);
  const std::lock_guard lock(slot.mutex);
  return slot.showsCharts;
}

/** Of the objects on the way, those that no map marks. */
void DrawRouteWaypoints(tLayerDrawRequest& request) {
  DrawListedWaypoints(request, Plotter().GetRouteWaypoints());
  if (!ShowsChart(request.window)) return;
  const tWaypointMarker marker(request.layers, request.view);
  for (const tSharedHandle& object : MapDatabase().RouteObjects()) {
    const tAT5InfoRecord* info = InfoOf(object);
    if (info) marker.DrawMapPlace(request, info->position, info->name);
  }
}

/** What the plotter draws itself, between and over the layers of the maps. */
struct tOwnLayer {
  int number;  // a higher one lies over a lower one
  void (*draw)(tLayerDrawRequest&);
  /** Shown below so many times MetresPerPixelForDetails(); at any scale when 0. */
  int closerThan = 0;
};
constexpr tOwnLayer kOwnLayers[] = {
    {271, DrawImageOverlays},    {272, DrawRadarPicture}, {1000, DrawPositionGrid},
    {1090, DrawTrails},          {1100, DrawIcons, 1},    {1200, DrawWaypoints, 4},
    {1250, DrawRadarTargets, 1}, {1300, DrawRoutes},      {1500, DrawRouteWaypoints, 1},
};

}  // namespace

void tPlotter::SetRouteWaypoints(std::vector<int> waypoints) {
  std::lock_guard lock(mutex);
  routeWaypoints = std::move(waypoints);
}

std::vector<int> tPlotter::GetRouteWaypoints() const {
  std::lock_guard lock(mutex);
  return routeWaypoints;
}

tPlotter::tOverlays tPlotter::GetOverlays() const {
  std::lock_guard lock(mutex);
  return overlays;
}

void tPlotter::OnMail(tMessage& message) {
  if (message.service == tComponent::Flash) {
    tOverlays found = FindImageOverlays();
    std::lock_guard lock(mutex);
    overlays = std::move(found);
    return;
  }
  if (message.service != tComponent::Plotter) return;
  if (message.code == tLayerDoneMessage::kCode) {
    return jobs.OnLayerDone(message.As<tLayerDoneMessage>());
  }
  std::lock_guard lock(mutex);
  if (message.code == tDrawLayerMessage::kCode) {
    waiting.push_back({std::move(message.As<tDrawLayerMessage>().order)});
    hasWork.Set(1);
  } else if (message.code == tCancelLayerMessage::kCode) {
    for (tWaitingOrder& next : waiting) {
      if (next.order.ticket == message.As<tCancelLayerMessage>().ticket) next.isCancelled = true;
    }
  }
}

bool tPlotter::DrawNextLayers() {
  std::unique_lock lock(mutex);
  if (waiting.empty()) return false;
  const tWaitingOrder& next = waiting.front();  // until it is finished, so that it can be cancelled
  const tLayerTicket ticket = next.order.ticket;
  const tMailAddress replyTo = next.order.replyTo;
  for (const int layer : next.order.layers) {
    if (next.isCancelled) break;
    lock.unlock();
    DrawLayer(layer, tLayerDrawRequest(next.order));
    lock.lock();
  }
  waiting.pop_front();
  lock.unlock();
  Post<tLayerDoneMessage>(replyTo, ticket);
  return true;
}

void tPlotter::DrawLayer(int number, tLayerDrawRequest request) {
  const auto layer = std::ranges::find(kOwnLayers, number, &tOwnLayer::number);
  if (layer == std::end(kOwnLayers)) return;
  const int limit = layer->closerThan * MetresPerPixelForDetails();
  if (layer->closerThan == 0 || request.view.metresPerPixel < limit) layer->draw(request);
}

tPlotter& Plotter() {
  static auto& plotter = *new tPlotter;
  return plotter;
}

void PlotterMain() {
  tMailbox mailbox;
  Plotter().jobs.SetAddress(mailbox.Address());
  for (const tOwnLayer& layer : kOwnLayers) {
    PlotLayers().RegisterLayerHandler(layer.number, mailbox.Address());
  }
  tFlashProxy().RegisterFileListener(0, mailbox.Address());
  tComponentServer::Register(tComponent::Plotter, {mailbox.Address()});
  for (;;) {
    mailbox.WaitForMail();
    if (const auto message = mailbox.GetMail()) Plotter().OnMail(*message);
  }
}

void PlotterDrawingMain() {
  for (;;) {
    Plotter().hasWork.Wait();
    while (Plotter().DrawNextLayers()) {
    }
  }
}
