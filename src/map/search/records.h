#pragma once

#include <cstdint>
#include <vector>

#include "core/geo/mercator.h"
#include "core/ref.h"
#include "map/database/at5/search_records.h"

/** What searches are asked with, and what they find. All are values; an `object` is a tAT5InfoRecord
 *  (map/database/info_record.h). Those with Fields() can be part of a settings record. */

// ---- names

/** A street or a highway. Maps from version 8 on have all of it in `name`. */
struct tMapSearchKey {
  tString name = {};
  tString qualifier = {};  // "St", "Ave"
  /** Numbers of the words before and behind. */
  int prefix = 0, code2 = 0;

  /** "N Main St W". */
  tString Text() const { return tAT5StreetName{name, qualifier, prefix, code2}.Composed(); }
  bool operator==(const tMapSearchKey&) const = default;
  void Fields(auto& record) { record.Text(name, qualifier).UInt8(prefix, code2); }
};

/** City, county, state and country. AppendAddressLines (map/database/search/road_info.h) writes it. */
using tLocality = tAT5Locality;
void LocalityFields(auto& record, tLocality& locality) {
  record.Text(locality.city, locality.county, locality.state, locality.country);
}

struct tSearchArea {
  bool anyLocality = true;
  tLocality locality = {};
  bool anyPostalCode = true;
  tString postalCode = {};

  void Fields(auto& record) {
    record.Bool(anyLocality);
    LocalityFields(record, locality);
    record.Bool(anyPostalCode).Text(postalCode);
  }
};

/** One of the maps that are loaded. It names none any more once the cards have changed, and whatever
 *  is asked with it then finds nothing. */
struct tMapNumber {
  int index = -1;
  int scan = 0;
  bool operator==(const tMapNumber&) const = default;
};

/** An entry in the streets, the highways or the localities of a map. */
struct tNamePosition {
  tMapNumber map = {};
  int entry = 0;
  bool operator==(const tNamePosition&) const = default;
};

template <class tKey>
struct tNameRow {
  tKey key;
  tNamePosition position;
  /** Entries that the row stands for. */
  int duplicates = 0;
};
using tDistanceResult = tNameRow<tMapSearchKey>;
using tLocalityEntry = tNameRow<tLocality>;

/** A part of a sorted list. */
template <class tRow>
struct tPage {
  std::vector<tRow> rows;
  /** The row that was asked for, or that fits the text best; 0 without rows. */
  int selected = 0;
};

// ---- points of the maps

/** A category, by the names that the maps give it (tAT5SearchCategory). "Search All" is every one. */
struct tSearchGroup {
  tString name = "Search All";
  tString qualifier = {};  // the subcategory
  /** Without it, all subcategories. */
  bool matchQualifier = false;
};

/** All objects of a category that have one name. */
struct tNearestResult {
  tString name;
  /** The first of them, with its symbol. */
  tSharedHandle object;
  int iconSet = 0, symbol = 0;
  int count = 0;
  /** They all lie in one place, so `object` is the one that is meant. */
  bool samePlace = true;
};

struct tPlacesQuery {
  tSearchGroup group = {};
  /** With `byName` the whole name, or its beginning and a '*'. Without, any part of it: that looks 26
   *  miles far only, for up to 1000 places. Empty for all. */
  tString text = {};
  bool byName = false;
  tLatLon position = {};
  int most = 40;
};

struct tPlaceResult {
  tString name;
  tSharedHandle object;
  int iconSet = 0, symbol = 0;
  float distanceNm = 0;
  tLatLon position;
  /** Radians, true, from where the search began. */
  float bearing = 0;
};

struct tPlacesFound {
  /** The nearest first. */
  std::vector<tPlaceResult> places;
  /** Else the search goes on, and a better list follows. */
  bool isFinal = false;
};

/** A waypoint near a position. */
struct tNameResult {
  tString name;
  int symbol = 0;
  int waypoint = 0;
  float distanceNm = 0;
  float bearing = 0;
  tLatLon position;
};

// ---- streets

struct tStreetResult {
  tMapSearchKey street;
  tLocality locality;
  tString postalCode;
  tMercatorPoint position;
};

struct tAddressQuery {
  int houseNumber = 0;
  /** "Main" also finds "Main Street". */
  tMapSearchKey street = {};
  /** Without a city: anywhere. */
  tLocality locality = {};
  /** A part of the city, the county or the postal code; may be empty. */
  tString filter = {};
};

struct tAddressResult {
  /** The nearest that there is, and by how much it misses the one asked for. */
  int houseNumber = 0;
  int matchValue = 0;
  tMapSearchKey street;
  tLocality locality;
  tString postalCode;
  /** The house, and the kerb before it. */
  tMercatorPoint position, referencePoint;
};

struct tIntersectionResult {
  tMapSearchKey first, second;
  tLocality locality;
  tString postalCode;
  tMercatorPoint position;
};

// ---- highway exits

struct tExitReference {
  tMapNumber map = {};
  int highway = -1, exit = -1;
  bool operator==(const tExitReference&) const = default;
};

struct tExitEntry {
  tExitReference reference;
  tString label;  // "12B"; may be empty
  tString text2;  // where it leads
  tString mile;
};

struct tExitService {
  tString name;
  /** 'N', 'S', 'E' or 'W'; with bit 7 it is for those who travel that way. */
  std::int8_t kind = 0;
  tString text;    // what kind of service it is
  int symbol = 0;  // of kAtlasIconSet; 20000 for none
  std::vector<tString> texts;
};

/** Without `object` there is no such exit, and all is empty. */
struct tHighwayExit {
  tString name;         // "12B"; may be empty
  tString highway;      // where it leads
  tString description;  // its mile
  tSharedHandle object;
  tMercatorPoint position;
  std::vector<tExitService> services;
  /** Of the exit itself, and the highway that it belongs to. */
  tExitReference reference;
  tMapSearchKey highwayKey;
};

/** The `details` of a tExitSummary and of a tExitToShow: InfoOf<tExitDetails>(handle). */
struct tExitDetails : tSharedObject, tHighwayExit {
  explicit tExitDetails(tHighwayExit exit) : tHighwayExit(std::move(exit)) {}
};
