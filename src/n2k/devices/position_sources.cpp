#include "n2k/devices/position_sources.h"

#include "kernel/component_server.h"
#include "kernel/host/device_model.h"
#include "kernel/mailbox.h"
#include "n2k/data/gnss_decoder.h"
#include "n2k/devices/bus_data.h"
#include "nav/gps/gps.h"
#include "userdata/settings/gps_receiver.h"

bool HasOwnReceiver() {
  return GetModelGpsOption() == tGpsOption::BuiltIn || kSerialPortSettings.Load().HasExternalGps();
}

bool tPositionSources::IsBetter(const tN2kMessage& message, bool isChosen) {
  if (message.pgn != kGnssPositionPgn || receivers < 2) return false;
  const double dilution = PositionDilution(message).value_or(0);
  if (dilution <= 0) return false;
  if (isChosen) chosenDilution = dilution;
  return dilution < chosenDilution && kAutoGpsSelection.Load().on;
}

void tPositionSources::OnMessage(const tN2kMessage& message, const tDeviceIdent& sender) {
  if (sender.devicetype != kGpsDevice) return;
  const bool isChosen = GPS().GetGpsSource().name.IsSameDevice(sender.name);
  if (IsBetter(message, isChosen) || takesAny) {
    takesAny = false;
    chosenDilution = 0;
    GPS().SetGpsSource(sender);
    BusData()->devices.hasNews = true;
  } else if (!isChosen) {
    return;
  }
  if (!std::exchange(reporter, sender.name).IsSameDevice(sender.name)) report = {};
  DecodeGnssPgn(message, report);
  Post<tNetworkPositionMail>(tComponentServer::Lookup(tComponent::Gps).address, report,
                             sender.name.UniqueNumber());
}

void tPositionSources::Review() {
  const tDeviceIdent chosen = GPS().GetGpsSource();
  const bool isOfNetwork = chosen.deviceclass == tDeviceClass::N2kDevice;
  receivers = BusData()->devices.CountByType(kGpsDevice);
  const bool isThere = BusData()->devices.Find(chosen.name) != nullptr;
  if (isOfNetwork && receivers == 0) GPS().SetGpsSource(tDeviceIdent(tDeviceClass::Gps));
  takesAny = !isThere && (HasOwnReceiver() ? isOfNetwork && receivers > 0 : true);
}
