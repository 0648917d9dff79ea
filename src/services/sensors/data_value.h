#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <vector>

#include "core/text/string.h"
#include "services/sensors/reading.h"
#include "userdata/data_ident.h"

/** The last reading of one kind from one source. Distances in nautical miles, depths and heights in
 *  feet, speeds in knots, angles in radians, turns in revolutions a minute, temperatures in degrees
 *  Celsius, pressures in psi, volumes in US gallons, voltages in hundredths of a volt, moments in
 *  seconds since 2000. */
struct tDataValue {
  tDataIdent ident;
  double value = 0;
  std::int64_t atMs = 0;  // host::Clock
  tString text = {};      // a caption of its own, with tDataIdent::kOwnText
  /** A direction as a compass gives it. */
  bool isMagnetic = false;
  /** The device may have a better one of this kind in another message, and then that one counts. */
  bool isSecondBest = false;
  /** Which of several sensors on one cable. The first keeps its place for 3 s. */
  int teller = 0;
  /** A value that is not valid any more is the last one that was; without any this is false. */
  bool hasValue = true;

  /** Not valid without a value. */
  static tDataValue Of(const tDataIdent& ident, std::optional<double> value);

  bool IsValid() const { return Has(tDataIdent::kValid); }
  bool Has(tDataIdent::tFlags flag) const { return (ident.dataflags & flag) != 0; }
  void SetFlag(tDataIdent::tFlags flag, bool on);
  /** An empty one gives it its usual name back. */
  void SetText(const tString& caption);

  /** What it is and what it is called; the reading itself is not kept. */
  void Fields(auto& record) {
    record.Part(ident);
    if (Has(tDataIdent::kOwnText)) record.Text(text);
  }
};

/** All that one source measures, without an order. */
class tDataValueList {
 public:
  /** Null when the source has no such reading. */
  const tDataValue* Find(const tDataIdent& ident) const;
  /** Nothing unless it is there and valid. */
  std::optional<double> Reading(const tDataIdent& ident) const;
  /** The entry, which counts as new from now on; one that is not valid when there was none. */
  tDataValue& Touch(const tDataIdent& ident);

  /** A new reading takes the place of the last one of its kind, whose caption and flags stay; so does
   *  the value when the new one has none, and that only counts after 3 s. A valid one of a new kind joins
   *  the list, and only then the answer is true. */
  bool Refresh(const tDataValue& reading);
  /** The same for a sensor of the unit itself, which is listed also while it has no reading. */
  void Set(int type, int modifier, double value, bool isValid);
  /** One that may have another source now, which has no value yet. */
  void Set(int type, int modifier, const tKeptReading& now);
  /** Drops what has not been heard of for 10 s. True when there was any. The captions that the user has
   *  typed come back with their readings. */
  bool Expire();
  /** The same with all that there is. */
  void Clear();
  /** By their tDataIdent. True when there was any. */
  bool RemoveIf(const auto& isMeant) {
    return std::erase_if(values, [&](const tDataValue& value) { return isMeant(value.ident); }) > 0;
  }

  bool IsEmpty() const { return values.empty(); }
  /** What the user calls a reading, whether that is there or gone; empty when he has not named it. */
  tString CaptionOf(const tDataIdent& ident) const;
  bool HasCaptions() const;
  auto begin() const { return values.begin(); }
  auto end() const { return values.end(); }

  void Fields(auto& record) {
    values.insert(values.end(), gone.begin(), gone.end());
    gone.clear();
    if (std::ssize(values) > kMostValues) values.resize(kMostValues);
    auto count = static_cast<int>(values.size());
    record.Int16(count);
    values.resize(static_cast<std::size_t>(std::clamp(count, 0, kMostValues)));
    for (tDataValue& value : values) record.Part(value);
  }
  /** After reading: everything gets its 10 s to be heard of, and has no value yet. */
  void TouchAll();

 private:
  /** A device that counts through all instances and sources shall not use up the memory. */
  static constexpr int kMostValues = 512;

  bool DropIf(const auto& isOver);

  std::vector<tDataValue> values;
  std::vector<tDataValue> gone;  // with the user's captions
};
