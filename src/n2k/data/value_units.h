#pragma once

#include "core/text/date_text.h"
#include "core/text/language.h"
#include "core/unit_settings.h"
#include "services/sensors/data_value.h"

/** How the user wants to read values. Who shows many takes it once for all of them. */
struct tValueStyle {
  tUnitSettings units;
  tDateTimeFormats formats;
  /** Of the units. Layout files have them in English. */
  tLanguage language = gLanguage;
  /** Of the compass, in radians, east positive. */
  double variation = 0;
  /** Directions say whether they are true or magnetic. */
  bool namesReference = true;
  /** As pilots read: directions of three digits, and no feet or metres for short distances. */
  bool isForPilots = false;

  /** As the settings stand. Takes the system object's mutex. */
  static tValueStyle OfUser();
};

/** The unit in which a reading, not yet converted, is shown. The name is translated. */
struct tShownUnit {
  double factor = 1;
  tString name = {};
  double zero = 0;
  /** Feet or metres for a distance below a tenth of a nautical mile. */
  bool isShort = false;
};
tShownUnit ShownUnit(const tDataValue& value, const tValueStyle& style);

/** Sets the flag kConverted, and does nothing when that is set. Directions become degrees. */
void ConvertToUserUnits(tDataValue& value, const tValueStyle& style);
