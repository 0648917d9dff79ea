#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "map/chart_engine/tables/object_tables.h"
#include "map/chart_engine/tides/moment.h"

/** The tides and currents of a chart's stations, by whichever method each one names:
 *
 *      auto tide = tTide::Of(*file.Tables(), object, {now, zoneSeconds});
 *      const auto metres = tide ? tide->HeightAt(now) : std::nullopt;
 *
 *  All moments are the user's local time. Nothing comes back when the station lacks what is needed,
 *  is damaged, or has no figures for the year. A prediction no longer needs the chart. */
namespace chart {

struct tWaterLevel {
  enum class tKind { High, Low, Sample };

  tKind kind;
  tMoment time;
  double metres;
};

struct tStream {
  enum class tKind {
    MaxFlood,
    MaxEbb,
    SlackBeforeFlood,
    SlackBeforeEbb,
    Flood,
    Ebb,
    Unknown,  // whether it is flood or ebb
    Weakest,  // with neither beside it
  };

  tKind kind;
  tMoment time;
  /** Never negative. */
  double knots;
  std::optional<double> degrees;
};

/** For about when a prediction is wanted, since the constants change with the year. */
struct tOccasion {
  tMoment local;
  /** Local time less UTC, with daylight saving. */
  int zoneSeconds;
};

struct tSteps {
  tMoment start;
  tMoment step;
  int count;

  tMoment operator[](int i) const { return start + i * step; }
};

class tTideMethod;
class tCurrentMethod;

class tTide {
 public:
  static constexpr size_t kMostEvents = 5;

  static std::optional<tTide> Of(const tObjectTables& tables, int object, tOccasion occasion);

  std::optional<double> HeightAt(tMoment time);
  std::optional<std::vector<tWaterLevel>> Series(tSteps steps);
  /** High and low waters of the day in which the moment lies, to the minute. */
  std::optional<std::vector<tWaterLevel>> Day(tMoment time);

 private:
  std::shared_ptr<tTideMethod> method;
  tMoment ahead = 0;  // the station's clock, of the user's
};

class tCurrent {
 public:
  static constexpr size_t kMostEvents = 11;

  static std::optional<tCurrent> Of(const tObjectTables& tables, int object, tOccasion occasion);

  std::optional<tStream> At(tMoment time);
  std::optional<std::vector<tStream>> Series(tSteps steps);
  /** Slack waters and strongest streams of the day in which the moment lies. */
  std::optional<std::vector<tStream>> Day(tMoment time);

 private:
  std::shared_ptr<tCurrentMethod> method;
  tMoment ahead = 0;
};

}  // namespace chart
