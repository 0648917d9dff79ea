#pragma once

#include <mutex>
#include <vector>

#include "core/text/string.h"
#include "kernel/mutex.h"
#include "map/chart_engine/file/chart_file.h"
#include "storage/file_info.h"

/** The name by which the user's choice is kept (tMapData::chart): the file with its drive, since a card
 *  may bring a newer edition of a chart that the unit has. Empty for no file. */
tString ChartNameOf(const tFileInfo& file);
/** What all drives have under the names of charts. Of two editions in two folders of a card, the newer. */
std::vector<tFileInfo> ChartFiles();
/** The chart of that name, or the same file on another drive, or else the first of all drives. One that
 *  does not open as a chart counts for none: it was copied in part, or has only such a name. */
tFileInfo FindChartFile(const tString& name);

/** The one chart file that the unit shows, and the sole right to the engine for as long as this
 *  lives. It may be nested. No file of a card stays open when the last one has gone.
 *
 *      const tOpenChart chart;
 *      if (const chart::tObjectTables* tables = chart.TablesOf(station.chart)) ...
 */
class tOpenChart {
 public:
  tOpenChart();
  ~tOpenChart();

  /** Null when there is none. */
  chart::tChartFile* File() const;
  /** Tells this chart from those that were open before: tChartObjectInfo::chart. */
  std::int32_t Id() const;
  /** Null when that chart is open no longer, or has no ports and stations. */
  const chart::tObjectTables* TablesOf(std::int32_t id) const;

  /** Opens what FindChartFile finds. */
  void Choose(const tString& name);
  void Close();

 private:
  const std::lock_guard<tMutex> lock;
};

/** A text of a chart. */
tString FromChartText(std::string_view latin1);
/** The same with only the first letters of its words in capitals. */
tString TitleFromChartText(std::string_view latin1);
