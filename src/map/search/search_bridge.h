#pragma once

#include <array>
#include <string>

#include "map/search/names/list_search.h"
#include "map/search/records.h"
#include "map/search/search_slot.h"
#include "map/search/station_day.h"
#include "ui/toolkit/system_event.h"
#include "userdata/user_data_transfer.h"

/** The searches that take their time, for screens and pages. They run on the `DataSearch` task, one
 *  after the other. Each request has a slot below it, where its answer arrives with the slot's event:
 *
 *      SearchBridge().RequestNearestWaypoints(here, 40);
 *      ...                                                       // on kNearestWaypointsEvent
 *      if (auto found = SearchBridge().nearestWaypoints.Take()) Show(*found);
 *      ...                                                       // when the screen closes
 *      SearchBridge().nearestWaypoints.Cancel();
 *
 *  A request takes the place of the one before it, and is false when no answer will come.
 *
 *  What is quick is called directly: names/name_index.h (streets, cities and highways letter by
 *  letter), names/object_names.h (scrolling), roads/exits.h, objects/map_object.h. The recent
 *  destinations are a settings record (userdata/settings/recent_destinations.h), and the store itself
 *  counts the routes of a waypoint. */
class tSearchBridge {
 public:
  // ---- the user's own things
  bool RequestNearestWaypoints(const tLatLon& position, int most);
  tSearchSlot<std::vector<tNameResult>> nearestWaypoints{kNearestWaypointsEvent};

  /** The turns that matter, the newest last. */
  bool RequestTrailPoints(int trail, int most);
  tSearchSlot<std::vector<tMercatorPoint>> trailPoints{kTrailRouteEvent};

  /** Nautical miles. No answer when a point of it is missing. */
  bool RequestRouteLength(int route);
  tSearchSlot<double> routeLength{kRouteLengthEvent};

  /** Paths are as "A:\Data.usr". Every transfer runs to its end, and tells its percentage meanwhile. */
  bool ExportFile(const std::string& path, int sections = kAllSections,
                  const tUserDataFileOptions& options = {});
  tSearchSlot<int> exportPercent{kUserDataSavingEvent};
  /** Done, or why the card did not take it: Full or Failed. */
  tSearchSlot<tVolumeResult> exported{kUserDataSavedEvent};

  bool ImportFile(const std::string& path);
  tSearchSlot<int> importPercent{kUserDataLoadingEvent};
  tSearchSlot<tLoadReport> imported{kUserDataLoadedEvent};

  // ---- points of the maps. A change of cards ends these two without an answer
  /** By nearness. A long search answers every half second with what it has. */
  bool RequestSearchAll(const tPlacesQuery& query);
  tSearchSlot<tPlacesFound> places{kNearestObjectsEvent};

  /** By name: so many rows around the text, which is to land on `row`. */
  bool RequestNameSearch(const tSearchGroup& group, const tString& text, int rows, int row);
  tSearchSlot<tPage<tNearestResult>> names{kNameSearchEvent};

  // ---- streets
  /** The places that have this street, 50 at most. */
  bool RequestStreetLocalities(const tMapSearchKey& street, const tSearchArea& area);
  tSearchSlot<std::vector<tStreetResult>> streets{kStreetsEvent};

  /** By the `name` of the two keys. */
  bool RequestIntersection(const tString& first, const tString& second, const tSearchArea& area);
  tSearchSlot<std::vector<tIntersectionResult>> intersections{kIntersectionsEvent};

  bool RequestAddressSearch(const tAddressQuery& query);
  tSearchSlot<std::vector<tAddressResult>> addresses{kAddressesEvent};

  // ---- highways. An answer that holds nothing says that there is none
  /** The highway nearest to a position. */
  bool RequestPlaceAtPosition(const tMercatorPoint& position);
  tSearchSlot<std::optional<tMapSearchKey>> nearestHighway{kNearestHighwayEvent};

  bool RequestHighwayIndexStart();
  tSearchSlot<std::optional<tNamePosition>> firstHighway{kHighwayIndexEvent};

  bool RequestHighwayIndexWindow(const tNamePosition& reached, int rows, int row);
  tSearchSlot<std::vector<tDistanceResult>> highwayNames{kHighwayNamesEvent};

  /** Its event is that of the maps' cursors too. */
  bool RequestHighwayExit(const tExitReference& reference);
  tSearchSlot<tHighwayExit> exit{kObjectAtCursorEvent};

  // ---- a station of a map or a chart, on the day in which a local time lies; 1 to 800 samples
  bool RequestTidePrediction(const tSharedHandle& station, tTideTime localTime, int samples);
  tSearchSlot<tTidePayload> tide{kTideEvent};

  bool RequestCurrentPrediction(const tSharedHandle& station, tTideTime localTime, int samples);
  tSearchSlot<tCurrentPayload> current{kCurrentEvent};

  // ---- the search index of a set of maps
  bool RequestListSearch(const tListQuery& query);
  tSearchSlot<tNameMatches>& ListSlot(const tListQuery& query);

 private:
  using tListSlot = tSearchSlot<tNameMatches>;
  /** By the level of the list. */
  std::array<tListSlot, 3> listPages{tListSlot(kNameListEvent1), tListSlot(kNameListEvent2),
                                     tListSlot(kNameListEvent3)};
  std::array<tListSlot, 3> listScrolls{tListSlot(kNameListEvent5), tListSlot(kNameListEvent6),
                                       tListSlot(kNameListEvent4)};
};

tSearchBridge& SearchBridge();
