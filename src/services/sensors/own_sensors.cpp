#include "services/sensors/own_sensors.h"

#include "kernel/host/device_model.h"
#include "kernel/host/hardware.h"

tOwnSensors::tOwnSensors() {
  sonar.ident = tDeviceIdent(tDeviceClass::Sonar);
  temperature.ident = tDeviceIdent(tDeviceClass::Temperature);
  internal.ident = tDeviceIdent(tDeviceClass::Internal);
  compass.ident = tDeviceIdent(tDeviceClass::N2kDevice);
  position.ident = tDeviceIdent(tDeviceClass::Gps);
  radar.ident = tDeviceIdent(tDeviceClass::Radar);

  const auto offer = [](tN2kDevice& source, int type, int modifier = 0) {
    source.values.Set(type, modifier, 0, false);
  };
  offer(internal, kInternalTemperatureData);
  offer(internal, kThermistorData);
  offer(internal, kSupplyVoltageData);
  if (ModelHasGps()) {
    for (const int type : {kAltitudeData, kLatitudeData, kLongitudeData, kPositionErrorData,
                           kSpeedData, kTrackData}) {
      offer(position, type);
    }
  }
  if (!ModelHasSonar()) return;
  offer(sonar, kDepthData);
  offer(sonar, kSecondDepthData);
  if (GetSensorOption()) {
    offer(sonar, kSpeedData, kThroughWater);
    offer(sonar, kWaterDistanceData);
  }
  for (int plug = 0; plug < GetModelSensorInputs(); ++plug) {
    offer(temperature, kTemperatureData, kTemperaturePlugs[plug]);
  }
}

tOwnSensors& OwnSensors() {
  static auto& sensors = *new tOwnSensors;
  return sensors;
}
