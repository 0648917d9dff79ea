#pragma once

#include "core/geo/datum.h"
#include "core/geo/position_format.h"
#include "core/text/translate.h"

/** One way of writing positions, for those who write and read it. */
struct tNotation {
  tPositionNotation which;
  const tPositionFormat& choices;

  int32_t Datum() const { return DatumOfNotation(which, choices.datum); }
  const tEllipsoid& Ellipsoid() const { return EllipsoidOfDatum(Datum()); }
  tUnit Letter(tDirection direction) const { return DirectionLetter(direction); }
};

/** Writers give false when there is no text for the position, readers nothing when there is no
 *  position for the text. Lines come with '.' for the decimal separator. */
using tPositionWriter = bool (*)(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
using tPositionReader = std::optional<tLatLon> (*)(const tNotation&, const tPositionText&,
                                                   const std::optional<tLatLon>& before);

namespace position_notation {

// clang-format off
bool WriteDegrees(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
bool WriteUtm(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
bool WriteMgrs(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
bool WriteMapFix(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
bool WriteLoran(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
bool WriteBritish(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
bool WriteIrish(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
bool WriteGrid(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);
bool WriteMercator(const tNotation&, const tLatLon&, tUnit pad, tPositionText&);

std::optional<tLatLon> ReadDegrees(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
std::optional<tLatLon> ReadUtm(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
std::optional<tLatLon> ReadMgrs(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
std::optional<tLatLon> ReadMapFix(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
std::optional<tLatLon> ReadLoran(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
std::optional<tLatLon> ReadBritish(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
std::optional<tLatLon> ReadIrish(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
std::optional<tLatLon> ReadGrid(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
std::optional<tLatLon> ReadMercator(const tNotation&, const tPositionText&, const std::optional<tLatLon>&);
// clang-format on

/** What a blank text shows too: the unit behind an offset, and the chain with its secondaries. */
tString MapFixUnitText(const tPositionFormat&);
tString LoranPairText(const tPositionFormat&);

}  // namespace position_notation
