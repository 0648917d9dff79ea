#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "core/date_time.h"
#include "core/text/string.h"
#include "nav/gps/satellites.h"
#include "nav/navigation/nav_data.h"

/** The sentences that the user can choose to send, as bits of tBeaconSettings::outputSentenceMask.
 */
enum tOutputSentence : std::uint32_t {
  kSendGll = 0x001,
  kSendRmb = 0x002,  // and BWC
  kSendRmc = 0x004,
  kSendApb = 0x008,
  kSendGga = 0x010,
  kSendGsa = 0x020,
  kSendGsv = 0x040,
  kSendVlw = 0x080,
  kSendVhw = 0x100,
  kSendMtw = 0x200,
  kSendDpt = 0x400,
  kSendDbt = 0x800,
};

/** What the sentences tell. SendSentences (send_sentences.h) takes it from the navigator once a
 *  second. */
struct tNmeaOutput {
  tNavData nav;
  tDateTime utc;         // now; the fix has its own
  double variation = 0;  // radians, east positive
  tSatelliteStatus satellites;
  int correctionAge = 0;  // seconds
  int referenceStation = 0;

  bool arrived = false;  // within the arrival circle
  bool passed = false;   // abeam of the destination
  /** Places in the route from 0, or -1 for what is no point of a route. */
  int originIndex = -1;
  int destinationIndex = -1;
  tString destinationName;

  double waterDistance = 0;           // nautical miles
  std::optional<double> waterSpeed;   // knots
  std::optional<double> temperature;  // degrees Celsius
  std::optional<double> depth;        // feet below the transducer
  double keelOffset = 0;              // feet
};

/** The chosen sentences in the order in which they are sent, without checksums. One that has
 *  nothing to say is left out. */
std::vector<std::string> BuildSentences(std::uint32_t selection, const tNmeaOutput& news);
