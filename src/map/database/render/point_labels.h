#pragma once

#include "core/geo/view_transform.h"
#include "map/database/at5/styles.h"
#include "map/database/map_label.h"
#include "map/database/render/line_pen.h"

/** A style of points in one view: where their symbols and names go, and how they look. */
class tPointLabels {
 public:
  tPointLabels(const tAT5PointStyleAttributes& style, const tViewTransform& view,
               tMapColours colours = {});

  bool HasText() const { return style.placement != 0; }
  /** Of the symbol from its point. */
  tScreenPoint SymbolOffset() const;
  /** With an icon of the maps' set, and the name if the style has text. Only a label that turns with
   *  the view is set upright. */
  tLabelQueueEntry Label(tScreenPoint pixel, int symbol, tString name, int angle = 0,
                         bool turnsWithView = false) const;

 private:
  const tAT5PointStyleAttributes& style;
  const tViewTransform& view;
  const tMapColours colours;
  tLabelQueueEntry plain;
};
