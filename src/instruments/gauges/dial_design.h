#pragma once

#include <array>
#include <vector>

#include "graphics/rect.h"
#include "graphics/skin_image.h"
#include "instruments/gauges/dial_info.h"

struct tDialTick;

/** Logical colours of a dial's parts. */
struct tDialColours {
  int bezelEdge, bezel, face, needle, needleEdge, tick, majorTick, text, textEdge;
};

/** A dial worked out for one size: all that its face and its needles are drawn from. Lengths are
 *  pixels, places count from the dial's top left corner. */
struct tDialDesign {
  struct tLine {
    tString text;
    int font;
    tScreenPoint middle;
  };

  /** Looks on the cards for the picture that the settings name. Its ".gdx" file may change the
   *  settings and the size. `font` is that of a dial of middle size. */
  tDialDesign(const tDialInfo& settings, tSize wanted, int font);

  /** Texts need a rim, since the page shows behind them. */
  bool IsSeeThrough() const { return info.transparency > 0 || !info.showbezel; }
  /** For the display mode as it is now. */
  tDialColours Colours() const;
  /** Where ticks and zones end. */
  int OuterRadius() const { return info.showbezel ? bezelRadius : faceRadius - 1; }
  /** Of the middle of its figure from the centre: just clear of the tick, however wide it is. */
  double LabelRadius(const tDialTick& tick) const;
  /** The part that carries anything. */
  tRect UsedRect() const;

  tDialInfo info;
  tSize size;
  bool hasImage = false;
  tSkinImage image;

  tScreenPoint centre;
  tScreenPoint pivot;  // of the needles
  int faceRadius = 0;
  int bezelRadius = 0;  // its inner edge
  int minorTickRadius = 0;
  int majorTickRadius = 0;
  int textRadius = 0;
  int hubRadius = 0;
  std::array<int, 3> needleLengths{};

  int labelFont = 0;
  /** Caption, unit and "x1000", as far as they are shown. */
  std::vector<tLine> lines;

 private:
  tDialMeasures LoadImage();
  void Measure(const tDialMeasures& measures, int font);
  void LayOutTexts();
  /** With the middle of them all so far from the centre. */
  std::vector<tLine> LinesAt(const std::vector<tString>& texts, int degrees, double away) const;
  bool RunsIntoFigures(const tLine& line) const;
  int LineHeight() const;
};
