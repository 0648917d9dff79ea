#pragma once

#include "map/database/info_record.h"
#include "map/database/search/search_box.h"
#include "map/search/records.h"

/** Keeps the nearest of the objects that it is offered, each once. */
class tNearestPlaces {
 public:
  /** `most` is at least 1. */
  tNearestPlaces(const tLatLon& origin, int most) : origin(origin), most(most) {}

  /** An object there would get into the list. Far ones are told without trigonometry. */
  bool IsNearEnough(const tMercatorPoint& position) const;
  void Add(const tRef<tAT5InfoRecord>& object);

  /** From how far on nothing is wanted any more. */
  double LimitNm() const;
  const std::vector<tPlaceResult>& Places() const { return places; }

 private:
  bool IsFull() const { return std::ssize(places) == most; }
  float NmTo(const tMercatorPoint& position) const;

  const tLatLon origin;
  const int most;
  std::vector<tPlaceResult> places;
  /** Of the places, in their order. */
  std::vector<tMercatorPoint> positions;
  /** Once the list is full: around all of it. */
  tSearchBox box;
};
