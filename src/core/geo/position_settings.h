#pragma once

#include <cstdint>

#include "core/geo/map_fix.h"
#include "core/settings_record.h"

/** How positions are written. The numbers are those of the stored settings. */
enum class tPositionNotation : int32_t {
  Degrees,
  DegreesMinutes,
  DegreesMinutesSeconds,
  Utm,
  Mgrs,
  MgrsOldRows,  // for maps on older ellipsoids, whose row letters start ten further
  MapFix,
  LoranTd,
  BritishGrid,
  IrishGrid,
  FinnishGrid,
  GermanGrid,
  NewZealandGrid,
  SwedishGrid,
  SwissGrid,
  TaiwanGrid,
  GreekGrid,
  MercatorMetres,
};
constexpr int kPositionNotations = 18;

/** What the user chose for positions. */
struct tPositionSettings {
  tPositionNotation format = tPositionNotation::DegreesMinutes;
  /** For the second position that one page shows beside the main one. */
  tPositionNotation secondFormat = tPositionNotation::Utm;
  /** Row of `Datums()`. */
  int32_t datum = 0;
  tMapFixChart mapFix;
  int16_t loranGri = 9610;
  char loranSecondary1 = 'X';
  char loranSecondary2 = 'Y';

  void Fields(auto& record) {
    record.Int16(format, secondFormat, datum)
        .Int32(mapFix.origin.y, mapFix.origin.x, mapFix.scale)
        .Int16(loranGri)
        .UInt8(loranSecondary1, loranSecondary2);
  }
  void Mend() {
    const auto isKnown = [](tPositionNotation notation) {
      return notation >= tPositionNotation::Degrees &&
             notation <= tPositionNotation::MercatorMetres;
    };
    if (!isKnown(format)) format = tPositionNotation::DegreesMinutes;
    if (!isKnown(secondFormat)) secondFormat = tPositionNotation::Utm;
  }
};

inline constexpr tSettingsRecord<tPositionSettings> kPositionSettings{.number = 17};
