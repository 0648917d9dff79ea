#pragma once

#include "core/text/string.h"
#include "radar/link/scanner_model.h"
#include "services/sensors/radar_control.h"

/** What a scanner and its module have told of themselves; texts are empty until then. */
struct tScannerIdentity {
  tScannerModel model;
  int serialNumber = 0;
  tString softwareVersion;
  tString moduleVersion, moduleBuild;
};

struct tScannerStatus : tScannerIdentity {
  tRadarState state = tRadarState::Off;
  int warmUpSeconds = 0;  // still to go
  bool isAlive = false;   // it has answered, and not fallen silent since
  bool isBlind = false;   // it ought to transmit, and no picture comes
  std::uint32_t bytesReceived = 0, bytesSent = 0;
};
