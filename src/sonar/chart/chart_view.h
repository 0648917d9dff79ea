#pragma once

#include <optional>

#include "core/ref.h"
#include "graphics/rect.h"
#include "sonar/chart/colour_map.h"
#include "sonar/chart/column_history.h"

class tCanvas;
class tSonarChannel;
struct tSonarSight;

/** The echoes of one channel as a picture, for a window to keep and draw:
 *
 *      view.Draw(canvas, place, {.frequency = k200kHz, .pingRows = 600});
 *
 *  The picture holds whole columns and goes round at its edge. So a new ping costs one column, and
 *  moving a zoom window nothing; all is made again only when the size, the range or the colours
 *  change. */
class tSonarChartView {
 public:
  struct tOrder {
    tFrequency frequency = k200kHz;
    int pingRows = 600;  // for the whole range, of which the place may show only a part
    int firstRow = 0;    // at the top of the place; above the range there is background
    int zoomLevel = 0;   // fish grow with it
  };

  /** The newest column is the last of the place. False when memory is short. */
  bool Draw(tCanvas& canvas, const tRect& place, const tOrder& order);

 private:
  /** What the picture was made with. */
  struct tRecipe {
    tFrequency frequency;
    tSize size;
    int settingsRevision;
    int historyRevision;
    unsigned lookChanges;

    bool operator==(const tRecipe&) const = default;
  };

  bool CatchUp(const tSonarSight& sonar, const tRecipe& wanted);
  void PaintColumns(const tSonarSight& sonar, tColumnNumber first, int count);
  void PaintColumn(const tSonarSight& sonar, const tSonarColumn* column,
                   std::span<std::uint8_t> indexes);
  int PlaceOf(tColumnNumber number) const;

  std::optional<tRecipe> recipe;
  tSharedHandle picture;
  tSonarColourMap colours;
  tColumnNumber newest = 0;  // in the picture
};
