#include "map/search/search_bridge.h"

#include "map/search/names/name_index.h"
#include "map/search/names/object_names.h"
#include "map/search/objects/search_all.h"
#include "map/search/roads/exits.h"
#include "map/search/roads/street_search.h"
#include "map/search/user/stored_places.h"
#include "ui/toolkit/system.h"
#include "userdata/data_storage_proxy.h"

namespace {

tDataStorage& Store() { return *tDataStorageProxy().operator->(); }

/** That there is none is an answer too. */
template <class T>
std::optional<std::optional<T>> Answer(std::optional<T> found) {
  return std::make_optional(std::move(found));
}

}  // namespace

tSearchBridge& SearchBridge() {
  static tSearchBridge& bridge = *new tSearchBridge;
  return bridge;
}

bool tSearchBridge::RequestNearestWaypoints(const tLatLon& position, int most) {
  return nearestWaypoints.Ask([=](auto&) { return FindNearestWaypoints(position, most); });
}

bool tSearchBridge::RequestTrailPoints(int trail, int most) {
  return trailPoints.Ask([=](auto&) { return SimplifyTrail(trail, most); });
}

bool tSearchBridge::RequestRouteLength(int route) {
  return routeLength.Ask([=](auto&) { return ComputeRouteLength(route); });
}

bool tSearchBridge::ExportFile(const std::string& path, int sections,
                               const tUserDataFileOptions& options) {
  exportPercent.Cancel();
  exported.Cancel();
  return PostSearchWork([=, this] {
    const auto progress = [this](int percent) { exportPercent.Put(percent); };
    exported.Put(SaveUserData(Store(), path, sections, options, progress));
  });
}

bool tSearchBridge::ImportFile(const std::string& path) {
  importPercent.Cancel();
  imported.Cancel();
  return PostSearchWork([=, this] {
    imported.Put(LoadUserData(Store(), path, [this](int percent) { importPercent.Put(percent); }));
    System().PostEvent(kUserDataEvent);
  });
}

bool tSearchBridge::RequestSearchAll(const tPlacesQuery& query) {
  return places.Ask([=](auto& request) { return SearchAll(query, request); });
}

bool tSearchBridge::RequestNameSearch(const tSearchGroup& group, const tString& text, int rows,
                                      int row) {
  return names.Ask(
      [=](auto& request) { return SearchNames(group, text, rows, row, request.abort); });
}

bool tSearchBridge::RequestStreetLocalities(const tMapSearchKey& street, const tSearchArea& area) {
  return streets.Ask(
      [=](auto& request) { return FindStreetLocalities(street, area, request.abort); });
}

bool tSearchBridge::RequestIntersection(const tString& first, const tString& second,
                                        const tSearchArea& area) {
  return intersections.Ask(
      [=](auto& request) { return SearchIntersections(first, second, area, request.abort); });
}

bool tSearchBridge::RequestAddressSearch(const tAddressQuery& query) {
  return addresses.Ask([=](auto& request) { return SearchHouseAddresses(query, request.abort); });
}

bool tSearchBridge::RequestPlaceAtPosition(const tMercatorPoint& position) {
  return nearestHighway.Ask([=](auto&) { return Answer(FindNearestHighway(position)); });
}

bool tSearchBridge::RequestHighwayIndexStart() {
  return firstHighway.Ask([](auto&) { return Answer(kHighwayIndex.FindFirst()); });
}

bool tSearchBridge::RequestHighwayIndexWindow(const tNamePosition& reached, int rows, int row) {
  return highwayNames.Ask([=](auto&) { return kHighwayIndex.GetWindow(reached, rows, row).rows; });
}

bool tSearchBridge::RequestHighwayExit(const tExitReference& reference) {
  return exit.Ask([=](auto&) { return FindExitDetails(reference); });
}

bool tSearchBridge::RequestTidePrediction(const tSharedHandle& station, tTideTime localTime,
                                          int samples) {
  return tide.Ask([=](auto&) { return PredictTideAtStation(station, localTime, samples); });
}

bool tSearchBridge::RequestCurrentPrediction(const tSharedHandle& station, tTideTime localTime,
                                             int samples) {
  return current.Ask([=](auto&) { return PredictCurrentAtStation(station, localTime, samples); });
}

bool tSearchBridge::RequestListSearch(const tListQuery& query) {
  return ListSlot(query).Ask([=](auto&) { return SearchNameList(query); });
}

tSearchSlot<tNameMatches>& tSearchBridge::ListSlot(const tListQuery& query) {
  return (query.way == tListQuery::Prefix ? listPages : listScrolls).at(query.level);
}
