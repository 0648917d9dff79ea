#include "map/search/objects/nearest_places.h"

#include <algorithm>

#include "map/database/road_names.h"
#include "map/database/search/object_search.h"
#include "map/search/leg.h"
#include "map/search/objects/category_list.h"
#include "map/search/same_place.h"

float tNearestPlaces::NmTo(const tMercatorPoint& position) const {
  return static_cast<float>(tLeg{origin, tLatLon(position)}.Nm());
}

double tNearestPlaces::LimitNm() const {
  return IsFull() ? places.back().distanceNm : kWholeWorldNm;
}

bool tNearestPlaces::IsNearEnough(const tMercatorPoint& position) const {
  return !IsFull() || (box.Meets({position.y, position.x, position.y, position.x}) &&
                       NmTo(position) <= places.back().distanceNm);
}

void tNearestPlaces::Add(const tRef<tAT5InfoRecord>& object) {
  if (!object || !IsNearEnough(object->position)) return;
  tPlaceResult place;
  place.name = InOneLine(object->name);
  for (std::size_t i = 0; i < places.size(); ++i) {
    if (IsSamePlace(positions[i], object->position) && places[i].name == place.name) return;
  }
  place.position = tLatLon(object->position);
  place.distanceNm = NmTo(object->position);
  place.bearing = tLeg{origin, place.position}.Bearing();
  SetObject(place, object);

  const auto at = std::ranges::lower_bound(places, place.distanceNm, {}, &tPlaceResult::distanceNm);
  positions.insert(positions.begin() + (at - places.begin()), object->position);
  places.insert(at, std::move(place));
  if (std::ssize(places) > most) places.pop_back(), positions.pop_back();
  if (IsFull()) box = tSearchBox::Around(tMercatorPoint(origin), LimitNm());
}
