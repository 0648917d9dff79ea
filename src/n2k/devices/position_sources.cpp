#include "n2k/devices/position_sources.h"

#include <cmath>
#include <limits>

#include "host/clock.h"
#include "kernel/component_server.h"
#include "kernel/host/device_model.h"
#include "kernel/mailbox.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/sensor_input.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "userdata/settings/gps_receiver.h"

namespace {

/** Receivers tell their position every second. */
constexpr int kPatienceMs = 3000;

std::int64_t Now() { return host::TheClock().Milliseconds(); }

bool IsAutomatic() { return kAutoGpsSelection.Load().on; }

bool IsReceiver(const tDeviceIdent& device) { return device.devicetype == kGpsDevice; }

bool IsOnNetwork(const tN2kName& name) { return BusData()->devices.Find(name) != nullptr; }

/** Displays and gateways may tell the unit's own position. Transponders, radios and satellite compasses have
 *  aerials of their own. */
bool MayBeEcho(const tDeviceIdent& device) {
  constexpr int kGateways = 25;
  return !IsReceiver(device) && (device.name.deviceClass == kGateways || IsDisplay(device.name));
}

void Use(const tDeviceIdent& device) {
  if (IsAutomatic() && IsReceiver(device)) return GPS().SetGpsSource(device);
  GPS().SetSubstituteGpsSource(device);
}

double Variation() {
  const auto guard = Guard();
  return Present().variation;
}

}  // namespace

bool HasOwnReceiver() {
  return GetModelGpsOption() == tGpsOption::BuiltIn || kSerialPortSettings.Load().HasExternalGps();
}

bool tPositionSources::tReceiver::HasPosition() const { return Now() < patienceEndsMs; }

/** One that does not tell its own is the last choice. */
double tPositionSources::tReceiver::Dilution() const {
  const double told = report.satellites.dilution.pdop;
  return told > 0 ? told : std::numeric_limits<double>::infinity();
}

bool tPositionSources::tReceiver::TellsNewMoment() {
  constexpr int kLongestEcho = 10;  // seconds; from further back speaks another clock
  if (report.utc == tDateTime()) return false;
  // Some know no date, or a wrong one.
  const auto since = [time = report.utc.ToSeconds()](std::int32_t moment) {
    return static_cast<std::int32_t>(std::remainder(time - moment, kSecondsPerDay));
  };
  const std::int32_t ahead = since(GPS().LastPositionUtc());
  const std::int32_t now = GPS().Utc();
  const std::int32_t before = std::exchange(report.fix.utc, now + since(now));
  return before != 0 && since(before) != 0 && (ahead > 0 || ahead < -kLongestEcho);
}

tPositionSources::tReceiver& tPositionSources::Receiver(const tN2kName& name) {
  const auto known = std::ranges::find_if(
      heard, [&](const tReceiver& receiver) { return receiver.name.IsSameDevice(name); });
  return known != heard.end() ? *known
                              : heard.emplace_back(name, tGnssReport(), Now() + kPatienceMs);
}

bool tPositionSources::TakesOver(const tDeviceIdent& sender, const tDeviceIdent& inUse) {
  const bool isOfNetwork = inUse.deviceclass == tDeviceClass::N2kDevice;
  const bool isAutomatic = IsAutomatic();
  const tN2kName choice = GPS().ChosenGpsSource().name;
  const bool isChoice = choice.IsSameDevice(inUse.name);
  if (isChoice && !isAutomatic && IsOnNetwork(inUse.name)) return false;

  const tReceiver& receiver = Receiver(sender.name);
  const tReceiver& other = Receiver(inUse.name);
  // The unit's own receiver may need a moment before it speaks.
  const bool isOwnHeard = HasOwnReceiver() && (GPS().HasPosition() || other.HasPosition());
  const bool hasPosition = isOfNetwork ? other.HasPosition() : isOwnHeard;
  if (!receiver.report.fix.valid) {
    // One that is still looking for its satellites is better than none.
    return IsReceiver(sender) && !hasPosition && !GPS().IsReceiverDataPresent();
  }
  if (!hasPosition) return true;
  if (!IsReceiver(sender)) return false;
  if (!IsReceiver(inUse)) return true;
  // The unit's own receiver may only stand in for the chosen one, also when the best is wanted.
  if (!isAutomatic || !isOfNetwork) return choice.IsSameDevice(sender.name);
  // Between two that are equally good the boat would leap from aerial to aerial every second.
  constexpr double kClearlyBetter = 0.8;
  return receiver.Dilution() < kClearlyBetter * other.Dilution();
}

void tPositionSources::OnMessage(const tN2kMessage& message, const tDeviceIdent& sender) {
  const bool mayBeEcho = MayBeEcho(sender);
  const bool isRapid = message.pgn == kRapidPositionPgn;
  if (mayBeEcho && isRapid) return;  // it does not tell its moment
  const tDeviceIdent inUse = GPS().GetGpsSource();
  tReceiver& receiver = Receiver(sender.name);
  DecodeGnssPgn(message, Variation(), receiver.report);
  const bool isNews = !mayBeEcho || receiver.TellsNewMoment();
  if (isNews && (isRapid || message.pgn == kGnssPositionPgn)) {
    receiver.patienceEndsMs = Now() + (receiver.report.fix.valid ? kPatienceMs : 0);
  }
  // Some go on telling speed and satellites when they have lost the position.
  if (!receiver.HasPosition()) receiver.report.fix.valid = false;
  if (!inUse.name.IsSameDevice(sender.name)) {
    if (!isNews || !TakesOver(sender, inUse)) return;
    Use(sender);
    BusData()->devices.hasNews = true;
  }
  Post<tNetworkPositionMail>(tComponentServer::Lookup(tComponent::Gps).address, receiver.report,
                             sender.name.UniqueNumber());
}

void tPositionSources::Review() {
  const tDeviceIdent inUse = GPS().GetGpsSource();
  receivers = BusData()->devices.CountByType(kGpsDevice);
  std::erase_if(heard, [&](const tReceiver& each) {
    return !each.name.IsSameDevice(inUse.name) && !IsOnNetwork(each.name);
  });
  const bool isGone = inUse.deviceclass == tDeviceClass::N2kDevice && !IsOnNetwork(inUse.name);
  if (isGone && receivers == 0) GPS().SetSubstituteGpsSource(tDeviceIdent(tDeviceClass::Gps));
}
