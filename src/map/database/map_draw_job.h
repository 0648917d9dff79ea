#pragma once

#include <atomic>
#include <memory>
#include <vector>

#include "graphics/canvas.h"
#include "kernel/mutex.h"
#include "map/database/map_label.h"
#include "services/plotjobs/layer_mail.h"
#include "userdata/settings/map_view.h"

/** The layers that the map database draws whatever maps there are. The maps add their own. */
enum tMapLayerCode : int {
  kPrepareViewLayer = -1,
  kChartAreasLayer = 277,
  kLowOutlinesLayer = 278,
  kChartLinesLayer = 398,
  kHighOutlinesLayer = 399,
  kFirstDetailLayer = 400,
  kChartTextsLayer = 900,
  kChartOutlinesLayer = 901,
  kChartSymbolsLayer = 902,
  kMarkedObjectsLayer = 1400,
};

/** tMapData::source. */
enum tMapSource : int { kUsualMaps = 0, kCardMaps = 2, kVectorCharts = 3 };

/** The map pages' two windows, and three of other screens. */
constexpr int kMapViews = 5;

class tViewMaps;

/** What is kept of a map window from its preparation through the layers of its picture, and for the
 *  questions about that picture. All of it under its mutex. */
struct tMapViewSlot {
  tMapViewSlot();
  ~tMapViewSlot();

  tMutex mutex{tLockRank::MapView};
  /** Since the last rescan. */
  bool isPrepared = false;
  tMapData mapData;
  bool showsCharts = false;
  /** The view is closer than its maps were made for. The charts set it too. */
  bool isOverZoomed = false;
  bool hasReservedSection = false;
  std::vector<tLabelQueueEntry> labels;
  /** Where the picture shows satellite photos. */
  std::vector<tMercatorRect> photos;
  const std::unique_ptr<tViewMaps> maps;

  /** The scale that decides what is shown: the view's, as the user's choice of detail bends it. */
  float GetDetailScale(const tViewTransform& view, bool keepSmall = false) const;
};

/** Layers of one picture, one after the other. While one is drawn, the mutex of its slot and the read
 *  lock are held. */
struct tMapDrawJob : tLayerOrder {
  explicit tMapDrawJob(tLayerOrder order);

  /** On the back buffer. */
  tCanvas canvas;
  tMapViewSlot& slot;
  std::atomic<bool> isCancelled = false;

  int Layer() const { return layer; }
  void GoOnWith(int next) { layer = next; }
  /** Draws it, or lists it for a tilted view. */
  void Place(tLabelQueueEntry label);

 private:
  int layer = ticket.layer;
};
