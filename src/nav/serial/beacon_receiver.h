#pragma once

#include <cstdint>
#include <functional>
#include <span>
#include <string>
#include <vector>

#include "nav/gps/receiver_mail.h"
#include "nav/serial/serial_settings.h"

/** A receiver of the differential corrections that coast stations send, on one of the user's ports.
 *  What it says is bytes below 0xC0 for corrections, and bytes from there up about itself. */

class tBeaconReader {
 public:
  struct tTakers {
    /** Whole runs, as they arrive. */
    std::function<void(std::span<const std::uint8_t> bytes)> corrections;
    /** `isStation`: the station was told, not the reception. */
    std::function<void(const tBeaconStatus& status, bool isStation)> status;
  };
  void Feed(std::span<const std::uint8_t> bytes, const tTakers& takers);

 private:
  void FeedStatus(std::uint8_t byte, const tTakers& takers);

  std::vector<std::uint8_t> message;  // a lead byte and what follows it
  tBeaconStatus status;
};

/** Whether the receiver listens to the station that the user wants. */
bool IsTuned(const tBeaconStatus& status, const tBeaconSettings& settings);

/** What to send once a second: questions, and with `tune` the station before or behind them. */
std::string BinaryBeaconCommands(const tBeaconSettings& settings, bool tune);
std::string PslibBeaconCommands(const tBeaconSettings& settings, bool tune);
