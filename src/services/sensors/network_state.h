#pragma once

#include <atomic>

/** What the NMEA 2000 network says of itself, for those who work with it and without it. */
struct tNetworkState {
  /** The unit is plugged into a network on which somebody else has been heard. */
  std::atomic<bool> isRunning{false};
  std::atomic<int> gpsReceivers{0};
};
inline tNetworkState gNetwork;
