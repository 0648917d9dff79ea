#include <cmath>
#include <memory>
#include <numbers>
#include <stdexcept>

extern "C" {
#include <tcd.h>
}

#include "core/lengths.h"
#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/world/world.h"
#include "tides/constituent_speeds.h"

namespace mapmaker {
namespace {

constexpr int kFirstYear = 2000;
constexpr int kLastYear = 2067;
constexpr double kLargestScale = 155;

double Radians(double degrees) {
  return (degrees - 360 * std::floor(degrees / 360)) * std::numbers::pi / 180;
}

/** The source writes times as hhmm. */
int Minutes(int hhmm) { return hhmm / 100 * 60 + hhmm % 100; }
double Factor(double multiplier) { return multiplier == 0 ? 1 : multiplier; }

/** The library has one open file for the whole program. */
class tHarmonics {
 public:
  tHarmonics() {
    std::string path = kHarmonicsFile;
    if (!open_tide_db(path.data())) throw std::runtime_error("cannot read " + path);
    header = get_tide_db_header();
  }
  tHarmonics(const tHarmonics&) = delete;
  ~tHarmonics() { close_tide_db(); }

  void ForRecords(int type, auto take) const {
    const auto record = std::make_unique<TIDE_RECORD>();
    for (int i = 0; i < static_cast<int>(header.number_of_records); ++i) {
      if (read_tide_record(i, record.get()) != i) throw std::runtime_error("a damaged station");
      if (record->header.record_type == type) take(*record);
    }
  }

  DB_HEADER_PUBLIC header;
};

class tStationMaker {
 public:
  explicit tStationMaker(tMap& map)
      : map(map),
        tables(map.tides),
        tideDefinition(Define("Tide Stations", kPointTideStation)),
        currentDefinition(Define("Current Stations", kPointCurrentStation)) {}

  std::vector<tLabel> Make() {
    file.ForRecords(REFERENCE_STATION, [&](const TIDE_RECORD& record) { AddReference(record); });
    file.ForRecords(SUBORDINATE_STATION, [&](const TIDE_RECORD& record) { AddStation(record); });
    AddYears();
    return labels;
  }

 private:
  struct tReference {
    bool isCurrent;
    int constants;
  };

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

  /** The source knows several constituents of one speed, with different figures for the years. A
   *  slot belongs to the one that stations use. */
  int SlotOf(int constituent) {
    const auto slot = std::ranges::find_if(kConstituentSpeeds, [&](double speed) {
      return std::abs(speed - get_speed(constituent)) < 1e-5;
    });
    const int index = static_cast<int>(slot - kConstituentSpeeds.begin());
    if (index == kTideConstituents ||
        constituentInSlot.emplace(index, constituent).first->second != constituent) {
      throw std::runtime_error(std::string("no slot for ") + get_constituent(constituent));
    }
    return index;
  }

  std::vector<tTerm> Terms(const TIDE_RECORD& record) {
    const double zoneHours = Minutes(record.zone_offset) / 60.0;
    std::vector<tTerm> terms;
    for (unsigned i = 0; i < file.header.constituents; ++i) {
      if (record.amplitude[i] == 0) continue;
      const size_t slot = SlotOf(i);
      terms.resize(std::max(terms.size(), slot + 1));
      terms[slot] = {record.amplitude[i], Radians(record.epoch[i] - get_speed(i) * zoneHours)};
    }
    return terms;
  }

  void AddReference(const TIDE_RECORD& record) {
    const std::string unit = get_level_units(record.level_units);
    const bool isCurrent = unit.starts_with("knots");
    references[record.header.record_number] = {
        isCurrent,
        static_cast<int>(isCurrent ? tables.currentConstants.size() : tables.tideConstants.size())};
    if (isCurrent) {
      tables.currentConstants.push_back({.isHydraulic = unit == "knots^2",
                                         .floodDegrees = record.max_direction,
                                         .ebbDegrees = record.min_direction,
                                         .meanKnots = record.datum_offset,
                                         .terms = Terms(record)});
    } else {
      tables.tideConstants.push_back({record.datum_offset, Terms(record)});
    }
    AddStation(record);
  }

  void AddStation(const TIDE_RECORD& record) {
    const TIDE_STATION_HEADER& head = record.header;
    const bool isReference = head.record_type == REFERENCE_STATION;
    const tReference reference =
        references.at(isReference ? head.record_number : head.reference_station);
    const size_t index =
        reference.isCurrent ? tables.currentStations.size() : tables.tideStations.size();
    AddLabel(head, {reference.isCurrent ? currentDefinition : tideDefinition,
                    {.name = head.name,
                     .at = {Projected(head.latitude, head.longitude)},
                     .station = static_cast<int>(index)},
                    100.0 + !isReference + 2 * reference.isCurrent});
    const int high = Minutes(record.max_time_add), low = Minutes(record.min_time_add);
    if (reference.isCurrent) {
      const auto slack = [](int hhmm) { return hhmm == NULLSLACKOFFSET ? 0 : Minutes(hhmm); };
      tables.currentStations.push_back(
          {isReference, slack(record.flood_begins), high, slack(record.ebb_begins), low,
           Factor(record.max_level_multiply), Factor(record.min_level_multiply),
           record.max_direction, record.min_direction, reference.constants});
    } else {
      tables.tideStations.push_back({isReference, high, low, Factor(record.max_level_multiply),
                                     record.max_level_add * kMetresPerFoot,
                                     Factor(record.min_level_multiply),
                                     record.min_level_add * kMetresPerFoot, reference.constants});
    }
  }

  /** Where the current was measured at several depths, the shallowest stands for the place: it is the
   *  one that takes a boat along. */
  void AddLabel(const TIDE_STATION_HEADER& head, const tLabel& label) {
    const std::string name = head.name, mark = "(Depth ";
    if (const size_t at = name.find(mark); at != name.npos) {
      const double feet = std::stod(name.substr(at + mark.size()));
      const auto [found, isNew] =
          shallowest.try_emplace({head.latitude, head.longitude}, feet, labels.size());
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
      const int row = year - file.header.start_year;
      for (const auto& [slot, constituent] : constituentInSlot) {
        terms[slot] = {get_node_factor(constituent, row),
                       Radians(get_equilibrium(constituent, row))};
      }
    }
  }

  tMap& map;
  tTideTables& tables;
  const int tideDefinition, currentDefinition;
  tHarmonics file;
  std::map<int, int> constituentInSlot;
  std::map<int, tReference> references;  // by record number
  std::vector<tLabel> labels;
  std::map<std::pair<double, double>, std::pair<double, size_t>> shallowest;  // feet and label
};

}  // namespace

std::vector<tLabel> DefineStations(tMap& map) { return tStationMaker(map).Make(); }

}  // namespace mapmaker
