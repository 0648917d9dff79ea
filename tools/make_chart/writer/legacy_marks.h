#pragma once

#include "make_chart/shapes/aids.h"
#include "make_chart/writer/legacy_land.h"
#include "make_chart/writer/legacy_sections.h"

namespace chartmaker {

/** The icons of a legacy chart: aids, dangers, and a few things more. */
struct tLegacyMarks {
  const tMap& map;
  const tRaster& raster;
  const std::vector<tAid>& aids;
  const tLegacyLand& land;

  tBytes Section() const;
  /** The classes of which something shows neither as an icon nor otherwise. */
  std::set<std::string> LeftOut() const;

 private:
  std::optional<tPoint> PlaceOf(const tFeature& feature) const;
};

}  // namespace chartmaker
