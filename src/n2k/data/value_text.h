#pragma once

#include <array>

#include "n2k/data/value_units.h"

class tPositionFormat;

/** What a data box shows of a reading. */
struct tFormattedValue {
  /** Longer kinds of texts want a smaller font. */
  enum tKind : int { Number = 0, Text = 2, Time = 3 };

  tString value;
  tString unit;
  /** Only the destination has one: "Going To:". */
  tString caption;
  tKind kind = Number;
  /** False for a reading that is not valid and was not asked for all the same. */
  bool isShown = true;
  bool isInvalid = false;
  /** The unit is feet or metres for a short distance. */
  bool isShortUnit = false;
};

struct tValueOptions {
  /** Abbreviates the caption. */
  bool compact = false;
  /** The side of the course line stands behind the unit, in place of a sign. */
  bool isDataBox = false;
  /** Shows the last value of a reading that is not valid. Changed every second, that blinks. */
  bool showInvalid = false;
};

/** What needs a destination shows dashes without one. For any task, as catalogue.h. */
tFormattedValue FormatDataValue(const tDeviceDataIdent& item,
                                const tValueStyle& style = tValueStyle::OfUser(),
                                const tValueOptions& options = {});

/** The position of a source in two lines; `text.value` has both in one. */
struct tFormattedPosition {
  std::array<tString, 2> lines;
  tFormattedValue text;
};
tFormattedPosition FormatPositionValue(const tDeviceIdent& source, const tPositionFormat& format,
                                       bool showInvalid = false);

/** The room that a converted value gets, as FormatDoubleFitted takes it. */
struct tDataFormat {
  int digits;
  int decimals;
};
tDataFormat GetDataFormat(const tDataValue& converted);
