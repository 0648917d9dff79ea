#pragma once

#include <optional>
#include <vector>

#include "core/geo/mercator.h"
#include "core/geo/screen_point.h"
#include "core/ref.h"
#include "core/text/string.h"
#include "map/database/at5/search_records.h"
#include "map/database/at5/styles.h"
#include "map/database/at5/tide_tables.h"
#include "map/database/station_symbols.h"

enum class tMapObjectKind {
  None = 0,
  Point = 1,
  Line = 2,
  Area = 3,
  ChartLabel = 4,
  ChartPort = 5,
  ChartList = 6,
  ChartTitle = 7,  // a list that has nothing but its title
  Exit = 8,
  TideStation = 10,
  CurrentStation = 11,
};

/** An object of a map or a chart that a search has found. Handed around in a tSharedHandle, and never
 *  changed once it is; it stays readable when its card is gone.
 *
 *      if (const auto* exit = InfoOf<tAT5ExitInfo>(handle)) ...
 */
struct tAT5InfoRecord : tSharedObject {
  explicit tAT5InfoRecord(tMapObjectKind kind = tMapObjectKind::None) : kind(kind) {}

  tMapObjectKind kind;
  tString name;
  tString category, subcategory;
  /** Lines and areas have none. */
  tMercatorPoint position;
};

/** Null when the handle is empty, or holds something else. */
template <class T = tAT5InfoRecord>
const T* InfoOf(const tSharedHandle& handle) {
  return dynamic_cast<const T*>(handle.Object().Get());
}

/** What the screens show of a point besides its names. */
struct tPointDetails {
  static constexpr int kNoSymbol = 20000;
  static constexpr float kNoElevation = -10000;

  int iconSet = 0;
  int symbol = kNoSymbol;
  /** Feet. */
  float elevation = kNoElevation;
  tAT5Place place;
  tString roadName, phone, address;
  /** `roadName` ends in further names of the point. */
  bool hasOtherNames = false;
};

struct tAT5PointInfo : tAT5InfoRecord, tPointDetails {
  explicit tAT5PointInfo(tMapObjectKind kind = tMapObjectKind::Point) : tAT5InfoRecord(kind) {}

  /** How its label is drawn when it is marked. */
  tAT5PointStyleAttributes style;
  bool turnsWithView = false;
  int angle = 0;
};

struct tAT5ExitInfo : tAT5PointInfo {
  tAT5ExitInfo() : tAT5PointInfo(tMapObjectKind::Exit) {}

  /** Index in the catalogue, as long as that has this `scan`. */
  int map = -1, scan = 0;
  /** Number of its highway in the map's street index, from 1. */
  std::int32_t street = 0;
  /** Its definition, and where its record lies in the file. */
  int feature = 0;
  std::int32_t filePosition = 0;
};

struct tAT5LineInfo : tAT5InfoRecord {
  tAT5LineInfo() : tAT5InfoRecord(tMapObjectKind::Line) {}

  float heightMetres = kAT5NoValue;
  tAT5LineStyleAttributes style;
};

struct tAT5AreaInfo : tAT5InfoRecord {
  tAT5AreaInfo() : tAT5InfoRecord(tMapObjectKind::Area) {}

  tAT5FillStyle style;
};

/** The vector charts' own numbers. They derive from it for what else they need. */
struct tChartObjectInfo : tAT5InfoRecord {
  using tAT5InfoRecord::tAT5InfoRecord;

  std::int32_t chart = 0, object = 0;
  /** Where it was drawn. */
  tScreenPoint pixel;
};

/** A navigation aid or a port. */
struct tChartSymbolInfo : tChartObjectInfo {
  using tChartObjectInfo::tChartObjectInfo;

  int iconSet = 0, icon = tPointDetails::kNoSymbol;
};

/** Without `source` it is one of a chart. */
struct tStationInfo : tChartObjectInfo {
  using tChartObjectInfo::tChartObjectInfo;

  std::optional<tAT5StationSource> source;
};

struct tTideStationInfo : tStationInfo {
  tTideStationInfo() : tStationInfo(tMapObjectKind::TideStation) {}

  tTideGauge gauge;
};

struct tCurrentStationInfo : tStationInfo {
  tCurrentStationInfo() : tStationInfo(tMapObjectKind::CurrentStation) {}

  tCurrentArrow arrow;
};

/** Any object as the screens take it. Only points and exits have a position and details. */
struct tMapObjectInfo : tPointDetails {
  tMapObjectKind kind = tMapObjectKind::None;
  tString name;
  tMercatorPoint position;
  tString category, subcategory;

  bool IsCity() const;
};

/** Nothing for a handle without an object. */
std::optional<tMapObjectInfo> GetObjectInfo(const tSharedHandle& object);
/** One of them begins with "Cities". */
bool IsCitiesName(const tString& category, const tString& subcategory);
