#pragma once

#include <deque>
#include <memory>
#include <vector>

#include "kernel/event_flags.h"
#include "map/plotter/plot_jobs.h"

class tImageOverlay;
struct tLayerDrawRequest;

/** Composes the pictures that pages ask DrawJobs() for, and draws in them what is the user's own.
 *  The `Plotter` task hands out the layers; `PlotterDrawing`, which all keys come before, draws. */
class tPlotter {
 public:
  using tOverlays = std::vector<std::shared_ptr<const tImageOverlay>>;

  /** The points of the route that stand for map objects which no map has: they are drawn as
   *  waypoints instead. For any task. */
  void SetRouteWaypoints(std::vector<int> waypoints);
  std::vector<int> GetRouteWaypoints() const;
  /** The pictures on the cards that lie over the map. */
  tOverlays GetOverlays() const;

 private:
  friend void StartPlotter();
  friend void PlotterMain();
  friend void PlotterDrawingMain();
  struct tWaitingOrder {
    tLayerOrder order;
    bool isCancelled = false;
  };

  void OnMail(tMessage& message);
  /** False when none was waiting. */
  bool DrawNextLayers();
  void DrawLayer(int number, tLayerDrawRequest request);

  tPlotJobs jobs;
  mutable tMutex mutex{tLockRank::Service};
  std::deque<tWaitingOrder> waiting;
  tEventFlags hasWork{1};
  std::vector<int> routeWaypoints;
  tOverlays overlays;
};

tPlotter& Plotter();

/** The service's rows of the task table. */
void PlotterMain();
void PlotterDrawingMain();
