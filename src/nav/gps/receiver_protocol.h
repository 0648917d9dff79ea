#pragma once

#include <cstdint>
#include <optional>

#include "core/date_time.h"
#include "nav/gps/gps_fix.h"
#include "nav/gps/receiver_mail.h"
#include "nav/gps/satellites.h"

/** What the built-in receiver and the unit tell each other in the receiver's binary protocol.
 *  Readers give nothing for a message of another length than it has. */

enum tReceiverMessageId : std::int16_t {
  kSolutionMessage = 1000,
  kChannelsMessage = 1002,
  kSkyMessage = 1003,
  kCorrectionsMessage = 1005,
};

struct tReceiverSolution {
  bool isValid = false;
  /** Worked out from older measurements, without new ones. */
  bool isEstimate = false;
  tDateTime utc;
  tGpsFix fix;
  double positionError = 0;  // metres
};
std::optional<tReceiverSolution> ReadSolution(const tReceiverMessage& message);

bool ReadChannels(const tReceiverMessage& message, tSatelliteStatus& status);
/** Where the satellites stand, and the dilution. */
bool ReadSky(const tReceiverMessage& message, tSatelliteStatus& status);

struct tReceiverCorrections {
  bool areRefused = false;
  int referenceStation = 0;
  int age = 0;  // seconds
};
std::optional<tReceiverCorrections> ReadCorrections(const tReceiverMessage& message);

/** Where and when the receiver shall begin its search. */
struct tReceiverHint {
  tLatLon position;
  double altitudeFt = 0;
  tDateTime utc;
  /** The user vouches for the position. */
  bool isSure = false;
};
tReceiverMessage HintCommand(const tReceiverHint& hint);
tReceiverMessage SearchCommand();
/** A boat that lies still shall have a position that does, too. */
tReceiverMessage PinningCommand(bool on);
/** How much a solution may be off before the receiver gives none. */
tReceiverMessage LimitsCommand();
/** Asks for messages about corrections from now on. */
tReceiverMessage CorrectionsRequest();
tReceiverMessage CorrectionSourceCommand(bool fromBeacon);
