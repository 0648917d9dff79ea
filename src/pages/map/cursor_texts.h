#pragma once

#include "core/geo/position_format.h"
#include "core/unit_settings.h"
#include "ui/toolkit/page_layout_settings.h"
#include "userdata/gps_runs.h"

/** How the user wants distances, bearings and positions written. */
struct tMapWording {
  static tMapWording Load();

  tUnitSettings units;
  tPositionFormat position;
  tPageLayoutSettings::tUse use = tPageLayoutSettings::kMarine;

  /** Such a distance is written in feet or metres. */
  bool IsShort(double nauticalMiles) const;
  /** In one line. */
  tString PositionText(const tLatLon& place) const;
  /** Distance and bearing, in two lines. `utc` is for the compass's variation. */
  tString WayText(const tLatLon& from, const tLatLon& to, std::int32_t utc) const;
  /** When the boat was there, how fast, and on which course, in three lines. */
  tString RunText(const tGpsRunPoint& point) const;

 private:
  tString BearingText(double radians, const tLatLon& from, std::int32_t utc) const;
};

/** The texts that are not empty, each beginning a line. */
tString JoinLines(std::initializer_list<tString> texts);
