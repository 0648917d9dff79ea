#pragma once

#include <deque>
#include <optional>

#include "core/geo/mercator.h"
#include "core/text/string.h"
#include "services/sensors/reading.h"
#include "sonar/engine/echoes.h"

/** One ping on the chart. It keeps the range that it was made with, so that it stays at its depths,
 *  and as sharp as it was, whatever the range becomes. */
struct tSonarColumn {
  tEchoes samples{};
  tDepthSpan span;
  int surfaceEnd = 0;  // samples; both 0 without a bottom
  int bottom = 0;
  int automaticGain = 0;  // percent, as tAutomaticGain had them
  int gainFloor = 0;
  tReading depth;  // feet below the transducer
  std::optional<tMercatorPoint> position;

  /** 0 to kPingSamples. */
  int SampleAt(float feet) const;
  float DepthAt(int sample) const {
    return span.upper + span.Height() * static_cast<float>(sample) / kPingSamples;
  }
};

/** Columns are numbered as they come. */
using tColumnNumber = std::int64_t;

struct tFishMark {
  tColumnNumber column;  // in which its echo ended
  float depth;           // feet below the transducer
  int sizeClass;
};

/** Where the user has set a waypoint. */
struct tWaypointMark {
  tColumnNumber column;
  float depth;  // feet below the transducer
  tString name;
  int symbol;
};

/** What one channel has heard, as far back as the widest chart reaches. */
class tColumnHistory {
 public:
  static constexpr int kColumns = 800;
  static constexpr std::size_t kMostFish = 299;

  void Append(const tSonarColumn& column);
  /** For a log that plays backwards: the chart moves the other way, and this comes in at its far
   *  end. */
  void Prepend(const tSonarColumn& column);
  void Clear();

  /** Null beyond what is kept. */
  const tSonarColumn* At(tColumnNumber number) const;
  tColumnNumber Newest() const { return newest; }
  /** Counts all changes but Append. */
  int Revision() const { return revision; }

  /** At the newest column. */
  void AddFish(float depth, int sizeClass);
  const std::deque<tFishMark>& Fish() const { return fish; }
  void AddWaypoint(const tWaypointMark& mark) { waypoints.push_back(mark); }
  const std::deque<tWaypointMark>& Waypoints() const { return waypoints; }

 private:
  void DropLostMarks();

  std::deque<tSonarColumn> columns;  // the newest last
  tColumnNumber newest = 0;
  int revision = 0;
  std::deque<tFishMark> fish;
  std::deque<tWaypointMark> waypoints;
};
