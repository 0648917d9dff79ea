#pragma once

#include <memory>

#include "graphics/rect.h"
#include "instruments/gauges/dial_info.h"
#include "userdata/data_ident.h"

/** The numbers of these two stand in records and files. */
enum class tOverlaySize : int { Off, Small, Medium, Large, Enormous, Custom };
enum class tOverlayStyle : int {
  Digital = 0,
  Dial = 1,
  Slider = 2,
  LooseDigital = 4,  // a figure that is placed like a gauge; only old records have it
};

struct tOverlayFace;

/** One data box: which reading it shows, how, and where. */
struct tOverlay {
  enum tFlags : std::uint16_t {
    kHideWhenInvalid = 0x0002,
    kShowCaption = 0x0004,
    kFramed = 0x0008,
    kUserPosition = 0x0010,  // else it takes its turn in the columns
    kAnchorRight = 0x0020,   // x is the right edge
    kAnchorBottom = 0x0040,  // y is the bottom edge
    kAlwaysShow = 0x0100,
    kValueValid = 0x0400,
    kFixedSize = 0x0800,  // width and height hold, whatever the size class says
    kVisible = 0x1000,    // in the last picture
    kUserCaption = 0x2000,
  };

  tOverlay() = default;
  /** A figure, or the two bars of trim tabs. */
  tOverlay(const tDeviceDataIdent& source, tOverlaySize size, std::uint16_t flags);

  bool Has(tFlags flag) const { return (flags & flag) != 0; }
  void Set(tFlags flag, bool on) { flags = on ? flags | flag : flags & ~flag; }

  bool IsDigital() const { return style == tOverlayStyle::Digital; }
  /** Has a dial or a bar. */
  bool IsGauge() const { return style == tOverlayStyle::Dial || style == tOverlayStyle::Slider; }
  bool IsTrimTabs() const;

  /** On the screen, where the page shows it. */
  tRect Rect() const;
  /** What a gauge is drawn at. The box itself may be smaller: a dial without bezel is not round. */
  tSize GaugeSize() const;
  /** The gauge's settings become the first ones of its style and reading. */
  void ResetDial();
  void SetStyle(tOverlayStyle to);

  void Fields(auto& record) {
    record.Part(source).Int16(size, style).UInt16(flags).Int16(x, y, width, height);
    if (!IsDigital()) record.Part(dial);
  }

  tDeviceDataIdent source;
  tOverlaySize size = tOverlaySize::Small;
  tOverlayStyle style = tOverlayStyle::Digital;
  std::uint16_t flags = kShowCaption;
  int x = 0, y = 0;
  int width = 0, height = 0;  // 0 until it has been measured
  /** From there to where a page has it that is too small for that place. Not kept: pages share boxes. */
  int shiftX = 0, shiftY = 0;
  /** The widest that it has been since it was loaded or changed. Not kept. */
  int room = 0;
  tDialInfo dial;

  /** What the painter keeps from one picture to the next. Copies share it. */
  std::shared_ptr<tOverlayFace> face;
};

/** What goes with a size class. Lengths are pixels. */
struct tOverlayMeasures {
  const char* name;
  /** By how long such values are: numbers, ..., dates and names, times. */
  std::array<int, 4> valueFonts;
  int positionFont;
  int dialSide;  // also the length of a slider
  int sliderThickness;
  tSize trimTabs;
};

/** "Custom", and what a damaged record holds, have the measures of "Small". */
const tOverlayMeasures& MeasuresOf(tOverlaySize size);
