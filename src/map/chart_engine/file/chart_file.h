#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "map/chart_engine/file/chart_bytes.h"
#include "map/chart_engine/file/chart_texts.h"
#include "map/chart_engine/file/map.h"
#include "map/chart_engine/tables/object_tables.h"

namespace chart {

enum class tFormat { Legacy, Nv2 };

/** An open chart, as docs/chart_files.md describes it. All that the engine does starts from here:
 *
 *      const auto file = tChartFile::Open(std::move(source), tFormat::Nv2);
 *      const auto view = FitView(*file, {.range = 0.5}, window.centre);
 *      PaintMap(*file, tLens(*view, window), options, surface, pace);
 *
 *  The engine has no state but this, and takes no lock: one task at a time may use a file. */
class tChartFile {
 public:
  /** Null when it is no sound chart of that format. Maps that make no sense are left out. */
  static std::unique_ptr<tChartFile> Open(std::unique_ptr<tChartSource> source, tFormat format);

  tFormat Format() const { return format; }
  const std::vector<tMap>& Maps() const { return maps; }
  tChartBytes& Bytes() { return bytes; }
  const tChartTexts& Texts() const { return texts; }
  /** Ports and stations; null when the chart has no sound tables. */
  const tObjectTables* Tables() const { return tables ? &*tables : nullptr; }

  struct tInformation {
    std::string name;
    std::string edition;
    tBox bounds;
  };
  /** Empty for a legacy chart. */
  const tInformation& Information() const { return information; }

 private:
  tChartFile(std::unique_ptr<tChartSource> source, tFormat format)
      : format(format), bytes(std::move(source)), texts(bytes) {}
  bool OpenNv2();
  bool HasSoundHeader();
  bool ReadInformation();
  bool ReadMaps();
  bool OpenLegacy();
  bool FindCell();
  bool ReadTiles();

  const tFormat format;
  tChartBytes bytes;
  tChartTexts texts;
  std::vector<tMap> maps;
  std::optional<tObjectTables> tables;
  tInformation information;
};

}  // namespace chart
