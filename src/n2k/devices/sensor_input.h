#pragma once

#include <array>
#include <optional>

#include "n2k/can/message.h"
#include "n2k/devices/water_source.h"
#include "services/sensors/data_value.h"
#include "userdata/settings/water_sensors.h"

/** Displays pass on what they hear, or what somebody practises with. */
bool IsDisplay(const tN2kName& name);

/** Takes the messages of sensors into the device list, and tells those who work with them: the fuel
 *  computer, the distance log, the temperature graph and the alarms. For the NMEA 2000 task, with no
 *  lock held. */
class tSensorInput {
 public:
  void Start();
  void OnMessage(const tN2kMessage& sent);
  /** Every second. */
  void UpdateFigures();

 private:
  /** What a device says of the water stands in for the unit's own transducer. */
  void Lend(std::size_t sensor, const tWaterSource::tSender& sender, bool isForThat,
            const tDataValue& reading);
  void LogWaterSpeed(const tN2kName& sender, double knots);
  void ShowDistanceLog();

  std::optional<std::int64_t> lastSpeedMs;
  std::array<tWaterSource, tWaterSensor::kCount> sources{tWaterSource(kSounderPatienceMs)};
  /** Sounders tell the depth every second. */
  static constexpr int kSounderPatienceMs = 3000;
};

// What our fuel and level sensors tell beside their readings.
void TakeEngineSettings(const tN2kMessage& message);
void TakeFluidWarning(const tN2kMessage& message);
void TakeVesselLayout(const tN2kMessage& message);
