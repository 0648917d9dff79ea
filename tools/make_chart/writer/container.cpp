#include "make_chart/writer/container.h"

#include <numeric>
#include <stdexcept>

#include "map/chart_engine/geo/mercator.h"

namespace chartmaker {
namespace {

constexpr size_t kHeadSize = 12;
constexpr size_t kObjectSize = 12;  // of the records of places, names and objects
constexpr size_t kStationSize = 6;

enum tType : uint16_t {
  kTextTables = 2,
  kGroups = 6,
  kAttributes,
  kPlaces,
  kNames,
  kObjects,
  kKeys,
  kBlocks,
  kTides,
  kCurrents,
};
enum tObjectCode : uint16_t { kPortCode = 0, kTideCode = 17 << 5, kCurrentCode = 25 << 5 };

size_t OffsetOf(size_t index, size_t recordSize) { return kHeadSize + index * recordSize; }

/** Of a known number of records, so that they can point at what trails them. */
struct tTable {
  uint16_t type;
  size_t recordSize, count;
  tBytes records = {}, trail = {};

  size_t TrailOffset() const { return OffsetOf(count, recordSize) + trail.Size(); }
  tBytes Bytes() const {
    tBytes bytes;
    bytes.U32(TrailOffset()).U16(type).U16(0).U16(recordSize).U16(count);
    return bytes.Append(records).Append(trail);
  }
};

/** Groups of services, and attributes: a text and the group that it lies in. */
using tClasses = std::vector<std::pair<int, int>>;

/** The record's number, from 1; it is added if it is new. */
template <class T>
int NumberIn(std::vector<T>& list, const T& item) {
  if (!std::ranges::count(list, item)) list.push_back(item);
  return static_cast<int>(std::ranges::find(list, item) - list.begin()) + 1;
}

struct tObject {
  std::string name;
  tPoint place;
  tObjectCode code;
  std::vector<std::pair<int, size_t>> attributes = {};
};

class tContainer {
 public:
  explicit tContainer(const tChart& chart) {
    for (const tPort& port : chart.ports) AddPort(port);
    if (!chart.stations.empty()) AddStations(chart);
    AddObjects();
    AddClasses(kGroups, groups);
    AddClasses(kAttributes, attributes);
    for (uint16_t unused = kTextTables + 1; unused < kGroups; ++unused) {
      tables.push_back({unused, 4, 0});
    }
  }

  tBytes Bytes() {
    constexpr int kServiceTexts = 1;
    const size_t start = OffsetOf(tables.size() + 1, 4);
    tBytes body = TextTable().Bytes();
    tables.push_back({kTextTables, 10, 1});
    tables.back().records.U16(kServiceTexts).U32(start).U32(start + body.Size());
    std::ranges::sort(tables, {}, &tTable::type);

    tBytes directory;
    directory.FillTo(10).U16(tables.size());
    for (const tTable& table : tables) {
      directory.U32(start + body.Size());
      body.Append(table.Bytes());
    }
    return directory.Append(body);
  }

 private:
  int ClassNumber(tClasses& classes, const std::string& name, int group) {
    return NumberIn(classes, {NumberIn(texts, name), group});
  }

  void AddPort(const tPort& port) {
    tObject& object = objects.emplace_back(port.name, port.place, kPortCode);
    for (const auto& [group, names] : port.services) {
      for (const std::string& name : names) {
        object.attributes.push_back(
            {ClassNumber(attributes, name, ClassNumber(groups, group, 0)), 1});
      }
    }
    // The screen lists them from the last to the first.
    std::ranges::reverse(object.attributes);
  }

  static size_t ReferenceOf(const tStation& station, const tChart& chart) {
    constexpr int kStreamTable = 2;
    if (station.reference.empty()) return 0;
    const bool isCurrent = station.isCurrent && station.method >> 4 != kStreamTable;
    size_t index = 0;
    for (const tStation& other : chart.stations) {
      if (other.isCurrent != isCurrent) continue;
      if (other.name == station.reference) return OffsetOf(index, kStationSize);
      ++index;
    }
    throw std::runtime_error("no such station: " + station.reference);
  }

  void AddStations(const tChart& chart) {
    tTable keys{kKeys, 4, 2};
    for (const tType type : {kTides, kCurrents}) {
      const bool isCurrent = type == kCurrents;
      const int key = ClassNumber(attributes, isCurrent ? "Current" : "Tide", 0);
      keys.records.U16(type).U16(key);
      const size_t count = std::ranges::count(chart.stations, isCurrent, &tStation::isCurrent);
      tTable table{type, kStationSize, count};
      for (const tStation& station : chart.stations) {
        if (station.isCurrent != isCurrent) continue;
        objects.push_back({station.name, station.place, isCurrent ? kCurrentCode : kTideCode});
        objects.back().attributes = {{key, kHeadSize + table.records.Size()}};
        table.records.U16(station.method).U32(table.TrailOffset());
        table.trail.U16(0).U32(ReferenceOf(station, chart));
        table.trail.U16(station.data.size()).Append(station.data);
      }
      tables.push_back(table);
    }
    tables.push_back(keys);
    AddYears(chart.years);
  }

  void AddYears(const tYearTable& years) {
    std::vector<tBytes> blocks(1);
    const size_t rows = years.constituents.empty() ? 1 : years.constituents[0].years.size();
    blocks[0].U32(years.firstYear).U32(rows - 1).U32(years.constituents.size());
    for (const auto& constituent : years.constituents) {
      tBytes& block = AddFloat(blocks.emplace_back(), constituent.degreesAnHour);
      for (const auto& year : constituent.years) {
        AddFloat(AddFloat(block, year.argumentDegrees), year.nodeFactor);
      }
    }
    tTable& table = tables.emplace_back(kBlocks, 8, blocks.size());
    for (size_t id = 0; id < blocks.size(); ++id) {
      table.records.U16(id).U16(blocks[id].Size()).U32(table.TrailOffset());
      table.trail.Append(blocks[id]);
    }
  }

  /** Objects and places both go from west to east, the names by the alphabet. */
  void AddObjects() {
    std::ranges::stable_sort(objects, {}, [](const tObject& o) { return chart::FoldX(o.place.x); });
    std::vector<size_t> byName(objects.size());
    std::iota(byName.begin(), byName.end(), 0);
    std::ranges::stable_sort(byName, {}, [&](size_t i) { return objects[i].name; });

    tTable places{kPlaces, kObjectSize, objects.size()};
    tTable names{kNames, kObjectSize, objects.size()};
    tTable table{kObjects, kObjectSize, objects.size()};
    for (size_t i = 0; i < objects.size(); ++i) {
      names.records.U32(names.TrailOffset()).U32(0).U32(OffsetOf(byName[i], kObjectSize));
      AddCharacters(names.trail, Latin1(objects[byName[i]].name)).U8(0);

      const tObject& object = objects[i];
      AddPlace(places.records, object.place).U32(OffsetOf(i, kObjectSize));
      table.records.U32(table.TrailOffset()).U32(OffsetOf(i, kObjectSize));
      table.records.U32(OffsetOf(std::ranges::find(byName, i) - byName.begin(), kObjectSize));
      table.trail.U16(object.code).U16(0).U16(0).U16(object.attributes.size());
      for (const auto& [number, value] : object.attributes) table.trail.U16(number).U32(value);
    }
    tables.insert(tables.end(), {places, names, table});
  }

  void AddClasses(tType type, const tClasses& classes) {
    tTable& table = tables.emplace_back(type, 6, classes.size());
    for (const auto& [text, group] : classes) table.records.U16(0).U16(text).U16(group);
  }

  tTable TextTable() const {
    tTable table{0, 2, texts.size()};
    for (const std::string& text : texts) {
      table.records.U16(table.TrailOffset());
      AddCharacters(table.trail, Latin1(text)).U8(0);
    }
    return table;
  }

  std::vector<std::string> texts;
  tClasses groups, attributes;
  std::vector<tObject> objects;
  std::vector<tTable> tables;
};

}  // namespace

tBytes ContainerOf(const tChart& chart) { return tContainer(chart).Bytes(); }

}  // namespace chartmaker
