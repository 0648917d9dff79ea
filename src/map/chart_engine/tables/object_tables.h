#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "map/chart_engine/file/chart_bytes.h"

namespace chart {

enum class tObjectKind { Port, TideStation, CurrentStation, Other };

/** A port or a station. */
struct tChartObject {
  int number = 0;  // from 1
  uint16_t code = 0;
  tObjectKind kind = tObjectKind::Other;
  tPoint place;        // metres
  tPoint symbolPlace;  // where it is drawn
  std::string name;
  /** The object that it belongs to, or 0. */
  int master = 0;
};

struct tObjectFilter {
  std::optional<tObjectKind> kind = {};
  enum class tRank { Any, WithoutMaster, WithMaster } rank = tRank::Any;

  bool Admits(const tChartObject& object) const;
};

/** What a station's table holds about it. */
struct tStationRecord {
  uint16_t method = 0;
  uint16_t id = 0;
  /** The record of the station that this one is derived from, or 0. */
  uint32_t reference = 0;
  std::vector<uint8_t> data;
};

/** A service of a port, or a group of them. */
struct tService {
  std::string name;
  std::vector<tService> members;
};

/** The table container of a chart. Every question is answered with nothing when what it needs is
 *  missing, damaged or can't be read. It lives no longer than the bytes. */
class tObjectTables {
 public:
  /** The tables of stations. */
  enum class tStations : uint16_t { Tides = 13, Currents = 14 };

  static std::optional<tObjectTables> Open(tChartBytes& bytes, uint32_t position);

  std::optional<tChartObject> Object(int number) const;
  /** Those whose place is in the box, from west to east. */
  std::vector<tChartObject> ObjectsIn(const tBox& metres, const tObjectFilter& filter = {}) const;
  /** In the order of the chart's list of names. */
  std::vector<tChartObject> Objects(const tObjectFilter& filter = {}) const;

  /** The value of an object's attribute, by its record number in the table of attributes. */
  std::optional<uint32_t> Attribute(int object, uint16_t attribute) const;
  /** The tree of an object's attributes, by their names. */
  std::vector<tService> Services(int object) const;

  /** Which record of that table is the object's. */
  std::optional<uint32_t> FindStation(int object, tStations table) const;
  std::optional<tStationRecord> Station(tStations table, uint32_t record) const;
  /** The constants of the harmonic method: 0 their years, then one for each constituent. */
  std::optional<std::vector<uint8_t>> Block(uint16_t id) const;

 private:
  enum tType : uint16_t {
    kTextTables = 2,
    kGroups = 6,
    kAttributes = 7,
    kPlaces = 8,
    kNames = 9,
    kObjects = 10,
    kKeys = 11,
    kBlocks = 12,
    kTypes = 15,
  };
  struct tTable {
    static constexpr uint32_t kHeadSize = 12;

    uint32_t start = 0;
    uint32_t length = 0;  // 0 when it is not there
    uint16_t type = 0;
    uint16_t recordSize = 0;
    uint16_t count = 0;

    /** Of the record at an offset from its start; 0 when there is none. */
    int NumberAt(uint32_t offset) const;
  };
  struct tAttributeValue {
    uint16_t attribute;
    uint32_t value;
  };
  class tServiceTree;

  tObjectTables(tChartBytes& bytes, uint32_t directory) : bytes(&bytes), directory(directory) {}
  static std::optional<tTable> ReadTable(tChartBytes& bytes, uint64_t position);
  /** Both come back failed for what is not in the table. */
  tCursor Record(const tTable& table, int number) const;
  tCursor At(const tTable& table, uint32_t offset) const;
  std::vector<tAttributeValue> Attributes(int object) const;
  std::optional<tTable> TextTable(uint16_t kind) const;
  void Collect(const tBox& metres, const tObjectFilter& filter, std::vector<tChartObject>&) const;

  tChartBytes* bytes;
  uint32_t directory;
  std::array<tTable, kTypes> tables;
};

/** A number of a station's data. Nothing where the chart says that it has no value, and where the
 *  data end before it. */
std::optional<double> PackedFloat(std::span<const uint8_t> data, size_t offset);

}  // namespace chart
