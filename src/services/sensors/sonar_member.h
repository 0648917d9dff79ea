#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "services/sensors/depth_alarms.h"
#include "services/sensors/sample_history.h"
#include "services/sensors/sonar_events.h"
#include "userdata/settings/water_sensors.h"

/** Makes the unit's state of what the sonar measures: the readings of OwnSensors(), the alarms of
 *  depth, the chart's automatic range, the distance through the water and what the log recorders put
 *  beside their recordings. Windows hear of it by events.
 *
 *  Events come on the EventGenerator task. Who reads takes the system object's mutex. */
class tSonarMember {
 public:
  void OnColumn();
  void OnDepth(const tSonarDepthEvent& event);
  /** A sounder on the boat's network tells the depth as the user reads it, or that it has none. From
   *  then on the water that a PC plays is neither shown as the depth nor watched by the alarms, also
   *  when the sounder falls silent, unless the user practises with the simulator. */
  void OnSounderDepth(const tReading& feet);
  /** Until one is heard. */
  void ForgetSounder();
  void OnTemperatures(const tSonarTemperatureEvent& event);
  /** A thermometer of the network stands in for one at the unit's plug, also when it falls silent. */
  void OnThermometer(std::size_t plug, const tReading& celsius);
  void OnWaterSpeed(const tSonarSpeedEvent& event);
  void OnPing(const tSonarPingDataEvent& event);
  void OnGainLevels(const tSonarGainLevelsEvent& event);
  void OnLogPosition(const tSonarLogPositionEvent& event);

  /** The distance through the water goes on where it stood. */
  void LoadDistanceLog();
  /** A speed sensor of the network has measured some more, both before the calibration. From then on
   *  it takes the place of the speed that a PC plays, as a sounder does for the depth. */
  void OnSpeedSensor(double knots, double nauticalMiles);
  /** The distance through the water is 0 again, also for the next start. */
  void ResetDistanceLog();

  // ---- for pages and NMEA sentences; read under the mutex

  tReading depth;  // of the chart: feet below the transducer
  bool is200kHz = false;
  tDepthAlarms alarms;
  tSonarCalibration calibration;
  tSonarPing ping50kHz;
  tSonarPing ping200kHz;
  tSonarGainLevels gainLevels;
  tSonarLogPosition log;
  std::int64_t logMs = 0;  // host::Clock, when it came
  tSampleHistory temperatures;
  double distance = 0;  // through the water, nautical miles

 private:
  void ShowDepth(const tReading& shown, const tReading& other);
  void ShowSpeed(const tReading& knots) const;
  double Calibrated(double speed) const { return speed * (100 + calibration.speedPercent) / 100; }

  // Of the network, once they have spoken.
  std::optional<tReading> sounder;
  std::optional<tReading> speedSensor;
  std::array<std::optional<tReading>, 3> thermometers;  // by plug

  bool skipsColumn = false;
  std::optional<std::int64_t> lastSpeedMs;
  std::optional<std::int64_t> networkSpeedMs;
};

tSonarMember& SonarMember();

/** A PC has no transducer: what the unit shows of the water is recorded or made up. Other instruments
 *  on board hear of it only while the user has the sonar simulator on, and so knows. */
bool MayTellSonar();

/** Before the tasks start. */
void StartSonarMember();
