#pragma once

#include <array>

#include "core/geo/mercator.h"
#include "core/settings_record.h"

/** The two windows of the map pages; other screens have maps of their own, 2 to 4. */
constexpr int kMapWindows = 2;

/** Changes of a map's options go for both windows. */
struct tChangeBothMaps {
  bool on = false;
  void Fields(auto& record) { record.Bool(on); }
};
inline constexpr tSettingsRecord<tChangeBothMaps> kChangeBothMaps{.number = 28};

/** What the cursor keys do on a map. */
enum class tMapMode : std::int16_t {
  Normal = 0,
  InitialiseGps = 1,
  DeleteIcons = 2,
  FindDistance = 3,
  PlanRoute = 4,
  ViewRoute = 5,
  FindWaypoint = 6,
  ViewScout = 7,
  PlanScout = 8,
  SelectPosition = 11,
};

/** What a map window shows, and where it goes when a mode ends. A sub-record for each window. */
struct tMapViewState {
  double range = 4828032;  // metres across the map
  bool cursorActive = false;
  tMercatorPoint cursor, selected, centre;
  tMapMode mode = tMapMode::Normal;
  bool originPicked = false;
  tMercatorPoint origin;
  int route = 0, insertPosition = 0;
  int returnMode = 0, returnGroup = 0;
  bool savedCursorActive = false;
  tMercatorPoint savedCursor, savedCentre;
  double savedRange = 6437376;
  std::array<std::int16_t, 3> others = {0, 0, 1};

  static tMapViewState First();
  /** Back to the normal mode, and to what the user looked at before a screen borrowed the map. */
  void LeaveMode();
  void Fields(auto& record) {
    int unused = 0;
    const auto point = [&record](tMercatorPoint& p) { record.Int32(p.y, p.x); };
    record.Int16(unused).Bool(cursorActive);
    point(cursor), point(selected), point(centre);
    record.Int16(mode).Bool(originPicked);
    point(origin);
    unused = 0;
    record.Int16(route, insertPosition, returnMode, returnGroup, unused).Bool(savedCursorActive);
    point(savedCursor), point(savedCentre);
    record.Double(range, savedRange).Int16(others);
  }
};
inline constexpr tSettingsRecord<tMapViewState> kMapViewState{.number = 29,
                                                              .defaults = tMapViewState::First};

/** What points up. `Fixed` keeps the last rotation; `Perspective` is track up, tilted. */
enum class tMapOrientation : std::int16_t { NorthUp, TrackUp, CourseUp, Fixed, Perspective };

/** The options of a map window. */
struct tMapOptions {
  tMapOrientation orientation = tMapOrientation::NorthUp;
  bool rangeRings = false;
  bool autoZoom = false;
  bool viewDestination = false;
  bool unused = false;
  bool compassOverlay = false;
  bool headingLineTicks = true;
  bool headingLineTimes = true;
  float headingLineLength = 0;
  std::array<bool, 3> others = {true, true, true};
  bool popupInformation = true;
  bool unused2 = false;

  void Fields(auto& record) {
    record.Int16(orientation).Bool(rangeRings, autoZoom, viewDestination, unused, compassOverlay);
    record.Bool(headingLineTicks, headingLineTimes).Float(headingLineLength);
    record.Bool(others, popupInformation, unused2);
  }
};
/** The windows begin with different options. */
tMapOptions LoadMapOptions(int window);
/** Kept at once. */
void SaveMapOptions(int window, const tMapOptions& options);

/** What a map window shows of the user's own things. A sub-record for each window. */
struct tMapLayers {
  bool waypoints = true, icons = true, routes = true;
  bool grid = false;
  bool trails = true;
  bool trailsOnPictures = false;
  bool names = true, symbols = true;
  bool distances = false;
  void Fields(auto& record) {
    record.Bool(waypoints, icons, routes, grid, trails, trailsOnPictures, names, symbols,
                distances);
  }
};
inline constexpr tSettingsRecord<tMapLayers> kMapLayers{.number = 31};

/** The map data that a map window shows. A sub-record for each window. */
struct tMapData {
  int detail = 2;  // 1 less, 3 more
  bool outlines = true;
  int source = 0;
  bool whiteWater = false;
  /** Of vector charts: the file's name, their kind of symbols, and down to where the water is blue
   *  (0 five metres, 1 ten, 2 nowhere). */
  tString chart;
  bool usSymbols = false;
  int safetyContour = 0;
  int unused = 0;
  void Fields(auto& record) {
    record.Int16(detail).Bool(outlines).Int16(source).Bool(whiteWater).Text(chart);
    record.Bool(usSymbols).Int16(safetyContour).UInt8(unused);
  }
};
inline constexpr tSettingsRecord<tMapData> kMapData{.number = 32};
