#pragma once

#include <array>

#include "core/text/string.h"

/** What a gauge is made for. It decides the first scale, and for two kinds the needles. The numbers
 *  of all these enums stand in records and files. */
enum class tDialKind : int {
  Plain = 0,
  Speed = 1,
  Clock = 2,    // three needles; the scale counts 1000 to the hour
  Compass = 3,  // the needle has a tail
  Voltage = 4,
  Depth = 5,
  Revolutions = 6,
  Tank = 7,  // shows what is left of the tank's capacity, in percent
  Pressure = 8,
  Temperature = 9,
  FuelFlow = 10,
  Trim = 11,
  Attitude = 12,
  Slider = 13,
  Unfit = 15,  // no gauge can show the item
  None = 16,   // of a box that has never been a gauge
};

enum class tTickStyle : int { Numbers, EmptyFull, ColdHot, DownUp, CompassPoints };
enum class tDialStyle : int { Analogue, Counter };
enum class tGaugeColours : int { Black, Blue, Red, Green, White };
enum class tTextPlacement : int { Above, Below, Right, Left };
enum class tNeedle : int { Triangular, Straight, Beveled, Big };
enum class tBarStyle : int { Fill, Led, Knob };
enum class tFillDirection : int { LeftToRight, BottomToTop, TopToBottom, RightToLeft };

constexpr bool IsUpright(tFillDirection direction) {
  return direction == tFillDirection::BottomToTop || direction == tFillDirection::TopToBottom;
}

/** A coloured stretch of the scale, both ends included. */
struct tGaugeZone {
  bool shown = false;
  int start = 0;
  int end = 0;

  bool Holds(double value) const { return shown && value >= start && value <= end; }
  bool operator==(const tGaugeZone&) const = default;
  void Fields(auto& record) { record.Bool(shown).Int32(start, end); }
};

/** The places in tDialInfo::zones. */
enum tZoneIndex : int {
  kLowerNormalZone,
  kLowerMinorZone,
  kLowerMajorZone,
  kUpperNormalZone,
  kUpperMinorZone,
  kUpperMajorZone,
  kZones,
};

/** How one gauge, a dial or a slider, shows its value. Records and files may hold any number in any
 *  field, and the gauges put up with it. */
struct tDialInfo {
  tDialKind dialKind = tDialKind::None;
  /** A picture on a card, without drive and extension; empty for a dial that is drawn. */
  tString imagename;
  tString dialtext;
  tString unitstext;

  /** Degrees clockwise from the top, of the scale's two ends. */
  int startAngle = 230;
  int endAngle = 130;
  int minValue = 0;
  int maxValue = 100;
  int minorStep = 2;
  int majorStep = 20;
  std::array<tGaugeZone, kZones> zones = {};

  bool showbezel = true;
  bool showticks = true;  // of a slider: its figure
  bool showunits = true;
  tTickStyle tickstyle = tTickStyle::Numbers;
  int needledir = 0;   // dial: not 0 runs anticlockwise; slider: tFillDirection
  int needletype = 0;  // dial: tNeedle; slider: tBarStyle
  tDialStyle dialstyle = tDialStyle::Analogue;
  int transparency = 0;  // above 0 the page shows through the face
  tGaugeColours colorscheme = tGaugeColours::White;
  tTextPlacement textplacement = tTextPlacement::Below;

  /** Clocks and compasses go once round, and the user leaves their scales alone. */
  bool HasFixedScale() const {
    return dialKind == tDialKind::Clock || dialKind == tDialKind::Compass;
  }
  bool operator==(const tDialInfo&) const = default;

  void Fields(auto& record) {
    record.Int16(dialKind);
    if (dialKind == tDialKind::None) return;
    record.Int16(dialstyle, transparency, colorscheme, needletype).Text(dialtext);
    record.Int32(startAngle, endAngle, minValue, maxValue, minorStep, majorStep);
    record.Int16(tickstyle, needledir, textplacement).Bool(showbezel, showunits);
    for (tGaugeZone& zone : zones) record.Part(zone);
    record.Text(imagename);
  }
};

/** Where things lie in the picture of a dial, in its pixels, as its ".gdx" file says. 0 leaves it to
 *  the gauge. */
struct tDialMeasures {
  std::array<int, 2> dialsize = {};  // on the screen
  int bezelthickness = 0;
  int minortickradius = 0;
  int majortickradius = 0;
  int needlelength = 0;
  std::array<int, 2> needlecenter = {};
};
