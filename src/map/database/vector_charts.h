#pragma once

#include <optional>

#include "map/database/chart_questions.h"
#include "map/database/cursor_query.h"

struct tMapDrawJob;

/** What the map database asks of the vector charts, which enter themselves before the tasks start.
 *  Without them there are none. The read lock is held in every call. */
class tVectorCharts {
 public:
  virtual ~tVectorCharts() = default;

  // ---- on the DatabaseDrawing task, with the mutex of the job's slot, while the user wants charts
  /** A picture begins. True when charts draw it, and the maps are left out: that is the slot's
   *  `showsCharts` from then on. */
  virtual bool TakeOverView(tMapDrawJob&) { return false; }
  /** For the five chart layers of tMapLayerCode, also when the view was not taken over. */
  virtual void DrawLayer(tMapDrawJob&) {}

  /** On the asker's task, with the mutex of the window's slot, which shows charts. */
  virtual tCursorAnswer ObjectAtCursor(const tCursorQuery&) { return {}; }

  // ---- on the Database task
  /** Metres for a pixel; nothing when no chart is there. */
  virtual std::optional<double> Zoom(const tChartZoomQuery&) { return std::nullopt; }
  /** The services of a port. */
  virtual std::optional<tChartDetails> ObjectDetails(const tSharedHandle&) { return std::nullopt; }
  virtual std::optional<tChartDetails> PointObjects(const tSharedHandle&) { return std::nullopt; }
  /** Cards, or the user's choice of map data, have changed. Nobody draws or searches meanwhile. */
  virtual void ReloadCharts() {}
};

tVectorCharts& VectorCharts();
/** Null puts the quiet one back. */
void SetVectorCharts(tVectorCharts* charts);
