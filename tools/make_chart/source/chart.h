#pragma once

#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>

#include "make_map/world/constituents.h"
#include "make_map/writer/geometry.h"
#include "map/chart_engine/catalogue/names.h"

/** A chart before it is a file. Places are in the charts' metres, and go on counting east of the
 *  180th meridian in a map that lies across it. Texts are UTF-8. */
namespace chartmaker {

using chart::tShape;
using mapmaker::tBox;
using mapmaker::tPath;
using mapmaker::tPaths;
using mapmaker::tPoint;

/** By their acronyms, written as S-57 does: "4.5", "3,1", "Gull Point". */
struct tAttributes : std::map<std::string, std::string, std::less<>> {
  using map::map;

  /** All are empty for one that is not there. */
  std::string Text(std::string_view acronym) const;
  std::optional<double> Number(std::string_view acronym) const;
  std::vector<double> List(std::string_view acronym) const;
};

struct tFeature {
  /** The acronym of a class of the catalogue. */
  std::string kind;
  tShape shape = tShape::Point;
  /** One point; lines; or closed rings, the outside first. */
  tPaths paths = {};
  /** With SCAMIN, the smallest scale at which it shows. */
  tAttributes attributes = {};

  tPoint Place() const { return paths.at(0).at(0); }
  chart::tClass Class() const;
  chart::tGroup Group() const;
};

struct tSounding {
  tPoint place;
  /** Negative for a drying height. */
  double metres = 0;
};

struct tMap {
  /** 12000 for 1:12,000. */
  double scale = 0;
  tBox bounds;
  std::vector<tFeature> features = {};
  std::vector<tSounding> soundings = {};
  /** Where a cell has data; empty when it does not say. */
  tPaths coverage = {};
  /** The classes that the source has and the catalogue lacks. */
  std::set<std::string> leftOut = {};
};

struct tPort {
  struct tServices {
    std::string group;
    std::vector<std::string> names;
  };
  std::string name;
  tPoint place;
  std::vector<tServices> services = {};
};

struct tStation {
  std::string name;
  tPoint place;
  bool isCurrent = false;
  uint16_t method = 0;
  /** The name of the station that it is derived from. */
  std::string reference = {};
  std::vector<uint8_t> data = {};
};

/** What the harmonic method needs to know of the sky. */
struct tYearTable {
  int firstYear = mapmaker::tConstituent::kFirstYear;
  std::vector<mapmaker::tConstituent> constituents = {};
};

struct tChart {
  std::string title;
  std::vector<tMap> maps = {};
  std::vector<tPort> ports = {};
  std::vector<tStation> stations = {};
  tYearTable years = {};
};

/** Throws for a position beyond 80 degrees of latitude. */
tPoint PlaceOf(double latitude, double longitude);

}  // namespace chartmaker
