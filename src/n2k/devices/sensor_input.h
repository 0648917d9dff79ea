#pragma once

#include <array>
#include <optional>

#include "n2k/can/message.h"
#include "services/sensors/data_value.h"

/** Takes the messages of sensors into the device list, and tells those who work with them: the fuel
 *  computer, the distance log, the temperature graph and the alarms. For the NMEA 2000 task, with no
 *  lock held. */
class tSensorInput {
 public:
  void Start();
  void OnMessage(const tN2kMessage& message);
  /** Every second. */
  void UpdateFigures();

 private:
  void LogWaterSpeed(double knots);
  void LendTemperature(const tDataValue& reading);
  void LendDepth(const tN2kName& sender, const tN2kMessage& message, const tDataValue& reading);
  bool IsSounderOfBoat(const tN2kName& sender) const;
  void ShowDistanceLog();

  std::optional<std::int64_t> lastSpeedMs;
  /** When the network last stood in for each of the unit's own temperature plugs. */
  std::array<std::optional<std::int64_t>, 3> lentMs;
  /** Who last gave the boat's depth, and when. */
  tN2kName sounder = tN2kName::Any();
  std::optional<std::int64_t> depthMs;
};

// What our fuel and level sensors tell beside their readings.
void TakeEngineSettings(const tN2kMessage& message);
void TakeFluidWarning(const tN2kMessage& message);
void TakeVesselLayout(const tN2kMessage& message);
