#pragma once

#include <cstdint>

#include "ui/toolkit/control_kind.h"

/** Where the arrows take the focus from a control: ids of the window. */
struct tNeighbours {
  static constexpr std::int16_t kNearest = -2;  // the next usable control in that direction
  std::int16_t up = kNearest;
  std::int16_t down = kNearest;
  std::int16_t left = kNearest;
  std::int16_t right = kNearest;
};

/** Place in the window, from its top left corner. */
struct tControlPlace {
  std::int16_t x = 0, y = 0, width = 0, height = 0;
};

/** One control of a window as its screen describes it. A screen keeps its controls in one table,
 *  in the order in which they are drawn, and gives it to tWindow::CreateControls:
 *
 *      enum { kContrast, kBrightness, kTitle };
 *      constexpr tControlTemplate kControls[] = {
 *          {tControlKind::Slider, kContrast, {80, 40, 169, 49}, "Contrast",
 *           "Sets the display contrast."},
 *          {tControlKind::Slider, kBrightness, {80, 120, 169, 49}, "Brightness",
 *           "Sets the display brightness.", {.up = kContrast, .down = kBrightness}},
 *          {tControlKind::Title, kTitle, {}, "Screen"},
 *      };
 *
 *  Texts are English and shown in the user's language (assets/lang). A neighbour that is the
 *  control itself keeps the focus there. */
struct tControlTemplate {
  tControlKind kind;
  int id;
  tControlPlace place;
  const char* label = "";
  /** Shown beside the control that has the focus when the user hesitates. */
  const char* help = "";
  tNeighbours neighbours = {};
  /** By kind. Label: 0 left, 1 centred, 2 right. Radio button: its group. Number entry, list and
   * text view: 1 leaves out the label. Coordinate entry: which line of the position. Time entry:
   * width of the label's column in percent. Title: 1 writes it along the left edge. */
  int parameter = 0;
  int font = 12;
};
