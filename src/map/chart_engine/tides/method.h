#pragma once

#include "core/lengths.h"
#include "map/chart_engine/tides/predictions.h"

/** What the methods of prediction have in common. They count time on the clock of the station's own
 *  zone, in which its constants are given. A height or a speed that can't be had is NaN. */
namespace chart {

/** A station's record, read by the offsets of docs/chart_files.md. */
class tStationData {
 public:
  enum class tFamily { Harmonic, FourConstituents, ByMonth, StreamTable, Unknown };
  enum class tAxes { One, Unknown, NorthAndEast, AlongFlood };

  explicit tStationData(tStationRecord record) : record(std::move(record)) {}

  tFamily Family() const;
  bool IsPort() const {
    return Family() == tFamily::FourConstituents || Family() == tFamily::ByMonth;
  }
  double MetresInUnit() const { return (record.method & 3) == 1 ? kMetresPerFoot : 1; }
  bool IsSquared() const { return (record.method & 3) == 2; }
  tAxes Axes() const { return static_cast<tAxes>(record.method >> 2 & 3); }
  /** Of a standard port: the time differences of its secondary ports do. */
  bool VariesWithHour() const { return record.method & 8; }

  size_t Size() const { return record.data.size(); }
  /** 0 behind the end. */
  uint8_t Byte(size_t offset) const { return offset < Size() ? record.data[offset] : 0; }
  int16_t Word(size_t offset) const { return int16_t(Byte(offset) | Byte(offset + 1) << 8); }
  std::optional<double> Value(size_t offset) const { return PackedFloat(record.data, offset); }
  /** NaN for no value. */
  double Number(size_t offset) const { return Value(offset).value_or(NAN); }
  tMoment ZoneSeconds() const { return Word(2) * kMinute; }

 private:
  tStationRecord record;
};

/** All that a method is made from. */
struct tStationSource {
  const tObjectTables& tables;
  /** What holds the constants: the station itself, or the one that it is derived from. */
  tStationData measured;
  /** The station itself, if it is derived. */
  std::optional<tStationData> derived;
  /** Whose node factors are used. */
  int year;
};

class tTideMethod {
 public:
  virtual ~tTideMethod() = default;
  virtual double HeightAt(tMoment time) = 0;
  virtual std::vector<double> Series(tSteps steps);
  /** Those of the 24 hours from `start`. */
  virtual std::optional<std::vector<tWaterLevel>> Day(tMoment start) = 0;
};

class tCurrentMethod {
 public:
  virtual ~tCurrentMethod() = default;
  virtual tStream At(tMoment time) = 0;
  virtual std::vector<tStream> Series(tSteps steps);
  virtual std::optional<std::vector<tStream>> Day(tMoment start) = 0;
};

/** Each is null when the station's data do not allow it. */
std::unique_ptr<tTideMethod> HarmonicTide(const tStationSource& source);
std::unique_ptr<tTideMethod> PortTide(const tStationSource& source);
std::unique_ptr<tCurrentMethod> ReversingCurrent(const tStationSource& source);
std::unique_ptr<tCurrentMethod> RotaryCurrent(const tStationSource& source);
std::unique_ptr<tCurrentMethod> TabledStream(const tStationSource& source);

}  // namespace chart
