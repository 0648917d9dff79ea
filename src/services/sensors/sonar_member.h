#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "services/sensors/depth_alarms.h"
#include "services/sensors/sample_history.h"
#include "services/sensors/sonar_events.h"
#include "services/sensors/water_reading.h"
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
  void OnTemperatures(const tSonarTemperatureEvent& event);
  void OnWaterSpeed(const tSonarSpeedEvent& event);
  void OnPing(const tSonarPingDataEvent& event);
  void OnGainLevels(const tSonarGainLevelsEvent& event);
  void OnLogPosition(const tSonarLogPositionEvent& event);
  /** What comes next may be of other water. */
  void ForgetPlayed();

  /** There is a real boat: a receiver or a sounder is heard, or a sounder or plotter known. From then on
   *  the water that a PC plays is but a picture. Its depth, speed and temperature are shown to who
   *  practises with the simulator, and count for nothing. */
  void ComeAboard();
  /** A sensor on the boat's network tells what it measures, or that it has nothing to tell: a
   *  tWaterSensor, depth and speed as the user has calibrated them. */
  void OnSensor(std::size_t sensor, const tReading& now);
  /** Until one is heard, or the boat. */
  void ForgetSensors();
  /** Aboard there is any, even if it has nothing to tell. */
  bool HasSensor(std::size_t sensor) const;
  /** The cursor reads depths on the chart: there is no boat, or somebody practises. */
  bool IsChartsDepthShown() const;
  /** In feet, as the user reads it, for what is kept of the place where the boat is. Nothing made up is
   *  kept of a real one, and nothing measured of another. Under the mutex. */
  tReading DepthOfPlace(bool isReal) const;

  /** The distance through the water goes on where it stood. */
  void LoadDistanceLog();
  /** By the speed sensor. */
  void OnSailed(double nauticalMiles);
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
  std::int64_t logMs = 0;            // host::Clock, when it came
  tSampleHistory temperatures;       // of the boat's water
  tSampleHistory shownTemperatures;  // among them what somebody has practised with
  double distance = 0;               // through the water, nautical miles

 private:
  void Show(std::size_t sensor);
  void ShowDepth();
  void ShowSpeed() const;

  std::array<tWaterReading, tWaterSensor::kCount> water;
  tKeptReading otherDepth;  // of the chart's other channel, as the user reads it
  bool skipsColumn = false;
  std::optional<std::int64_t> lastSpeedMs;
};

tSonarMember& SonarMember();

/** A PC has no transducer: what the unit shows of the water is recorded or made up. Other instruments
 *  hear of it only while the user has the sonar simulator on, and so knows, and never on a real boat,
 *  nor what a sensor is there for. */
bool MayTellSonar(std::size_t sensor = tWaterSensor::Sounder);

/** Before the tasks start. */
void StartSonarMember();
