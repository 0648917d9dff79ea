#include "map/plotter/plotter.h"

#include <mutex>

#include "kernel/component_server.h"
#include "map/database/view_raster.h"
#include "map/plotter/image_overlay.h"
#include "map/plotter/point_drawing.h"
#include "map/plotter/position_grid.h"
#include "map/plotter/route_drawing.h"
#include "map/plotter/trail_layer.h"
#include "radar/radar_target.h"
#include "storage/flash_proxy.h"

namespace {

enum tOwnLayer : int {
  kOverlayLayer = 271,
  kRadarPictureLayer = 272,
  kGridLayer = 1000,
  kIconLayer = 1100,
  kWaypointLayer = 1200,
  kTargetLayer = 1250,
  kTrailLayer = 1290,  // the course shows, also where the boat sails back along her trail
  kRouteLayer = 1300,
  kRouteWaypointLayer = 1500,
};
constexpr tOwnLayer kOwnLayers[] = {kOverlayLayer, kRadarPictureLayer,  kGridLayer,
                                    kIconLayer,    kWaypointLayer,      kTargetLayer,
                                    kRouteLayer,   kRouteWaypointLayer, kTrailLayer};

void DrawRadarPicture(tLayerDrawRequest& request) {
  const auto picture = RadarOnMap().GetMapPicture();
  if (!picture) return;
  DrawGreyRaster(request.canvas, request.view,
                 {picture->place, {picture->width, picture->height}, picture->samples});
}

}  // namespace

void tPlotter::SetRouteWaypoints(std::vector<int> waypoints) {
  std::lock_guard lock(mutex);
  routeWaypoints = std::move(waypoints);
}

std::vector<int> tPlotter::GetRouteWaypoints() const {
  std::lock_guard lock(mutex);
  return routeWaypoints;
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

void tPlotter::DrawLayer(int layer, tLayerDrawRequest request) {
  constexpr int kWaypointsFurther = 4;
  const int metres = request.view.metresPerPixel;
  const bool isClose = metres < MetresPerPixelForDetails();
  switch (layer) {
    case kOverlayLayer: {
      std::unique_lock lock(mutex);
      const tOverlays all = overlays;
      lock.unlock();
      for (const auto& overlay : all) overlay->Draw(request.canvas, request.view);
      break;
    }
    case kRadarPictureLayer:
      return DrawRadarPicture(request);
    case kGridLayer:
      return DrawPositionGrid(request);
    case kIconLayer:
      if (isClose) DrawIcons(request);
      break;
    case kWaypointLayer:
      if (metres < kWaypointsFurther * MetresPerPixelForDetails()) DrawWaypoints(request);
      break;
    case kTargetLayer:
      if (isClose) DrawRadarTargets(request);
      break;
    case kRouteLayer:
      return DrawRoutes(request);
    case kRouteWaypointLayer:
      if (isClose) DrawListedWaypoints(request, GetRouteWaypoints());
      break;
    case kTrailLayer:
      return DrawTrails(request);
  }
}

tPlotter& Plotter() {
  static auto& plotter = *new tPlotter;
  return plotter;
}

void PlotterMain() {
  tMailbox mailbox;
  Plotter().jobs.SetAddress(mailbox.Address());
  for (const int layer : kOwnLayers) PlotLayers().RegisterLayerHandler(layer, mailbox.Address());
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
