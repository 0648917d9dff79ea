#include "nav/serial/factory_ports.h"

#include "nav/serial/serial_settings.h"
#include "ui/shell/unit_steps.h"

namespace {

constexpr int k4800Baud = 2;

/** Both ways at the speed of NMEA 0183, without the sentences that a boat gets. */
void OpenToTheBench() {
  tBeaconSettings beacon = kBeaconSettings.Load();
  beacon.outputSentenceMask = 0;
  kBeaconSettings.Save(beacon);

  tSerialPortSettings ports = kSerialPortSettings.Load();
  ports.port1 = {.baudIndex = k4800Baud, .nmeaOut = true, .nmeaIn = true};
  ports.port1GpsIn = false;
  kSerialPortSettings.Save(ports);
  kSerialPortSettings.Commit();
}

}  // namespace

void AddFactoryPorts() { AddUnitStep(tUnitMoment::FactoryTest, OpenToTheBench); }
