#pragma once

#include <cstdint>
#include <optional>

#include "userdata/data_ident.h"

/** Who on the network tells one thing of the water. One device at a time does. For the NMEA 2000 task. */
class tWaterSource {
 public:
  /** The better one takes the other's place at once. */
  enum tRank {
    Display,  // passes on what it hears, or what somebody practises with
    Sensor,
    PaddleWheel,  // of the unit's maker, and so surely one
  };
  struct tSender {
    tN2kName name = tN2kName::Any();
    tRank rank = Sensor;
  };

  /** A sensor that is silent for longer has been off. */
  static constexpr int kSilenceMs = 10000;

  /** Without a reading it keeps its place from others for so long. */
  explicit tWaterSource(int patienceMs) : patienceMs(patienceMs) {}
  tWaterSource() = default;

  /** The one that counted when the unit was switched off keeps its place from whoever speaks first, as
   *  long as a sensor may be silent. */
  void Expect(const tN2kName& name) { chosen = owner = {name, PaddleWheel}; }
  /** What this one says counts. `isForThat`: it would not speak if it had no such sensor. A message that
   *  may be about something else says nothing without a reading, and takes none away. */
  bool Accepts(const tSender& sender, bool hasReading, bool isForThat);
  /** True once for each that has stopped speaking. */
  bool TakeSilent();
  /** Of several like it the one that counted first. The others stand in for it while it has no reading. */
  const tN2kName& Owner() const { return owner.name; }

 private:
  int patienceMs = kSilenceMs;
  tSender owner{.rank = Display};  // which itself owns nothing
  std::optional<tSender> chosen;
  std::optional<std::int64_t> heardMs;  // nothing until anybody speaks
  std::optional<std::int64_t> keptUntilMs;
};
