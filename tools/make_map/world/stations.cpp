#include <cmath>
#include <numbers>
#include <stdexcept>

#include "assets/tables.h"
#include "core/lengths.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/world/constituents.h"
#include "make_map/world/world.h"
#include "tides/constituent_speeds.h"

namespace mapmaker {
namespace {

constexpr int kFirstYear = 2000;
constexpr int kLastYear = 2067;
constexpr double kLargestScale = 155;

/** Of a table in assets/tides, whose first line names the columns. */
using tRow = std::vector<std::string>;

double Radians(double degrees) {
  return (degrees - 360 * std::floor(degrees / 360)) * std::numbers::pi / 180;
}

size_t SlotOf(const tConstituent& constituent) {
  const auto slot = std::ranges::find_if(kConstituentSpeeds, [&](double speed) {
    return std::abs(speed - constituent.degreesAnHour) < 1e-5;
  });
  if (slot == kConstituentSpeeds.end()) throw std::runtime_error("no slot for " + constituent.name);
  return slot - kConstituentSpeeds.begin();
}

/** From "M2 0.52 44.1 N2 0.1 38.3", with phases that go by a zone's clock. */
std::vector<tTerm> Terms(const std::string& text, int zoneHours) {
  std::vector<tTerm> terms;
  std::istringstream words(text);
  for (std::string name; words >> name;) {
    float size, degrees;
    if (!(words >> size >> degrees)) throw std::runtime_error("no figures for " + name);
    const tConstituent& constituent = ConstituentOf(name);
    const size_t slot = SlotOf(constituent);
    terms.resize(std::max(terms.size(), slot + 1));
    terms[slot] = {size, Radians(degrees - constituent.degreesAnHour * zoneHours)};
  }
  return terms;
}

class tStationMaker {
 public:
  explicit tStationMaker(tMap& map)
      : map(map),
        tables(map.tides),
        tideDefinition(Define("Tide Stations", kPointTideStation)),
        currentDefinition(Define("Current Stations", kPointCurrentStation)) {}

  std::vector<tLabel> Make() {
    for (const tRow& row : ReadTable(TIDES "/tides.tsv", 6)) {
      constantsOf[row[0]] = static_cast<int>(tables.tideConstants.size());
      tables.tideConstants.push_back({std::stof(row[3]), Terms(row[5], std::stoi(row[4]))});
      AddTide(row, {.constants = constantsOf[row[0]]});
    }
    for (const tRow& row : ReadTable(TIDES "/tide_differences.tsv", 10)) {
      AddTide(row, {.isReference = false,
                    .highMinutes = std::stoi(row[4]),
                    .lowMinutes = std::stoi(row[7]),
                    .highFactor = std::stof(row[5]),
                    .highAddendMetres = std::stof(row[6]) * kMetresPerFoot,
                    .lowFactor = std::stof(row[8]),
                    .lowAddendMetres = std::stof(row[9]) * kMetresPerFoot,
                    .constants = constantsOf.at(row[3])});
    }
    for (const tRow& row : ReadTable(TIDES "/currents.tsv", 9)) {
      const int flood = std::stoi(row[3]), ebb = std::stoi(row[4]);
      constantsOf[row[0]] = static_cast<int>(tables.currentConstants.size());
      tables.currentConstants.push_back({.isHydraulic = row[6] == "knots^2",
                                         .floodDegrees = flood,
                                         .ebbDegrees = ebb,
                                         .meanKnots = std::stof(row[5]),
                                         .terms = Terms(row[8], std::stoi(row[7]))});
      AddCurrent(row, {.floodDegrees = flood, .ebbDegrees = ebb, .constants = constantsOf[row[0]]});
    }
    for (const tRow& row : ReadTable(TIDES "/current_differences.tsv", 12)) {
      AddCurrent(row, {.isReference = false,
                       .floodBeginsMinutes = std::stoi(row[6]),
                       .floodMinutes = std::stoi(row[7]),
                       .ebbBeginsMinutes = std::stoi(row[8]),
                       .ebbMinutes = std::stoi(row[9]),
                       .floodRatio = std::stof(row[10]),
                       .ebbRatio = std::stof(row[11]),
                       .floodDegrees = std::stoi(row[4]),
                       .ebbDegrees = std::stoi(row[5]),
                       .constants = constantsOf.at(row[3])});
    }
    AddYears();
    return labels;
  }

 private:
  int Define(const char* name, uint32_t field) {
    return map.Define({.group = "Tides & Currents",
                       .layerName = name,
                       .layer = kLayerStations,
                       .largest = kLargestScale,
                       .searchFlags = kOffered | kSearchable,
                       .fields = kPointName | kPointVertex | field,
                       .vertexFields = kVertexPosition | kVertexPriority,
                       .pointBands = ThinnedBands({}, kLargestScale)});
  }

  void AddTide(const tRow& row, const tTideStation& station) {
    AddLabel(row, tideDefinition, tables.tideStations.size(), 100.0 + !station.isReference);
    tables.tideStations.push_back(station);
  }

  void AddCurrent(const tRow& row, const tCurrentStation& station) {
    AddLabel(row, currentDefinition, tables.currentStations.size(), 102.0 + !station.isReference);
    tables.currentStations.push_back(station);
  }

  /** Where the current was measured at several depths, the shallowest stands for the place: it is the
   *  one that takes a boat along. */
  void AddLabel(const tRow& row, int definition, size_t station, double rank) {
    const std::string &name = row[0], &latitude = row[1], &longitude = row[2];
    const tLabel label{definition,
                       {.name = name,
                        .at = {Projected(std::stod(latitude), std::stod(longitude))},
                        .station = static_cast<int>(station)},
                       rank};
    const std::string mark = "(Depth ";
    if (const size_t at = name.find(mark); at != name.npos) {
      const double feet = std::stod(name.substr(at + mark.size()));
      const auto [found, isNew] =
          shallowest.try_emplace({latitude, longitude}, feet, labels.size());
      auto& [least, index] = found->second;
      if (!isNew) {
        if (feet < least) least = feet, labels[index] = label;
        return;
      }
    }
    labels.push_back(label);
  }

  void AddYears() {
    tables.firstYear = kFirstYear;
    for (int year = kFirstYear; year <= kLastYear; ++year) {
      std::vector<tTerm>& terms = tables.years.emplace_back(kTideConstituents);
      for (const tConstituent& constituent : Constituents()) {
        const auto [argument, factor] = constituent.years.at(year - tConstituent::kFirstYear);
        terms[SlotOf(constituent)] = {factor, Radians(argument)};
      }
    }
  }

  tMap& map;
  tTideTables& tables;
  const int tideDefinition, currentDefinition;
  std::map<std::string, int> constantsOf;  // by the name of a reference station
  std::vector<tLabel> labels;
  std::map<std::pair<std::string, std::string>, std::pair<double, size_t>>
      shallowest;  // feet and label
};

}  // namespace

std::vector<tLabel> DefineStations(tMap& map) { return tStationMaker(map).Make(); }

}  // namespace mapmaker
