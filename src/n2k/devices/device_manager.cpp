#include "n2k/devices/device_manager.h"

#include "host/clock.h"
#include "kernel/event_flags.h"
#include "kernel/host/can_driver.h"
#include "kernel/host/device_model.h"
#include "kernel/tick.h"
#include "n2k/can/maker_messages.h"
#include "n2k/can/standard_messages.h"
#include "n2k/data/gnss_decoder.h"
#include "n2k/data/pgn_decoder.h"
#include "n2k/devices/can_plug.h"
#include "n2k/devices/device_alarms.h"
#include "n2k/devices/fuel_commands.h"
#include "n2k/devices/own_output.h"
#include "n2k/devices/position_sources.h"
#include "n2k/devices/roll_call.h"
#include "n2k/devices/sensor_input.h"
#include "n2k/devices/sharing.h"
#include "n2k/devices/software_updates.h"
#include "n2k/start.h"
#include "services/eventgen/event_generator.h"
#include "services/pclink/pc_link.h"
#include "services/sensors/network_state.h"
#include "services/sensors/sonar_member.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shown_group.h"
#include "ui/shell/software_version.h"
#include "ui/shell/unit_steps.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/network.h"
#include "userdata/settings/water_sensors.h"

namespace {

constexpr std::uint8_t kPreferredAddress = 5;
/** All that is done from time to time is done on one of these beats. */
constexpr int kBeatMs = 100;

tNodeIdentity OwnIdentity() {
  const std::uint64_t serialNumber = PcLink().SerialNumber();
  const tNameFields name{.uniqueNumber = serialNumber,
                         .deviceInstance = kDeviceInstance.Load().value,
                         .systemInstance = kSystemInstance.Load().value};
  const tSoftwareVersion& version = kSoftwareVersion;
  return {.name = name.ToWire(),
          .model = GetProgramBaseName(),
          .softwareVersion = std::to_string(version.major) + "." + std::to_string(version.minor) +
                             "." + std::to_string(version.revision),
          .serialNumber = serialNumber};
}

/** Runs the stack and hands each message to the part whose business it is. The parts take BusData()
 *  for what they change there, and let go of it before they tell anybody. */
class tDeviceManager : public tNetworkState {
 public:
  void Start();
  /** The timer interrupt, every 5 ms. Wakes the task only when there is something for it to do. */
  void Tick();
  void Run();

  bool IsRunning() const override { return hasHeardOthers; }
  int GpsReceivers() const override { return positions.Receivers(); }

  tN2kStack stack;
  tRollCall rollCall{stack};
  tSoftwareUpdates updates{stack};
  std::atomic<bool> wantsPositions = true;

 private:
  void Hear(const tN2kMessage& message);
  void HearOfBoat(const tN2kMessage& message);
  void TakePosition(const tN2kMessage& message);
  static void TakeGpsSettings(const tN2kMessage& message);

  void Beat();
  void AskAndTell();
  void AgeDevices();
  void AskForLayout();
  void OfferSetup();

  tCanPlug plug;
  tSensorInput sensors;
  tPositionSources positions;
  tBacklightSharer backlight;
  tOwnOutput output;

  tEventFlags wake{1};
  std::atomic<bool> isOpen = false;
  std::atomic<bool> hasHeardOthers = false;
  std::atomic<std::int64_t> nextBeatMs = 0;
  int framesNoticed = 0;  // by the interrupt
  bool hasCalledRoll = false;
  std::int64_t beats = 0;
  std::vector<tN2kName> offered;  // to set them up, since the start
};

tDeviceManager& DeviceManager() {
  static auto& manager = *new tDeviceManager;
  return manager;
}

void tDeviceManager::Start() {
  sensors.Start();
  RestoreFuelSystem(BusData()->fuel);
  rollCall.Resume(*BusData());
  if (!plug.Open()) return;
  stack.Open(plug, OwnIdentity(), kPreferredAddress, host::TheClock().Milliseconds());
  isOpen = true;
}

void tDeviceManager::Tick() {
  if (!isOpen) return;
  const int frames = tCanDriver::FramesReceived();
  const bool hasFrames = std::exchange(framesNoticed, frames) != frames;
  if (hasFrames) hasHeardOthers = true;
  if (stack.IsBusy()) HurryTick();
  if (hasFrames || stack.IsBusy() || host::TheClock().Milliseconds() >= nextBeatMs) wake.Set(1);
}

void tDeviceManager::Run() {
  const std::function<void(const tN2kMessage&)> hear = [this](auto& message) { Hear(message); };
  while (true) {
    wake.Wait();
    const std::int64_t now = host::TheClock().Milliseconds();
    stack.Poll(now, hear);
    if (!hasCalledRoll) hasCalledRoll = stack.Send(IsoRequest(kAddressClaimPgn));
    if (now < nextBeatMs) continue;
    // Beats keep their pace, but those that were missed are not made up for.
    nextBeatMs = now - (now - nextBeatMs) % kBeatMs + kBeatMs;
    Beat();
  }
}

// ---- what comes

void tDeviceManager::Hear(const tN2kMessage& message) {
  const std::uint8_t own = stack.OwnAddress();
  if (message.source == own) return;
  // Whoever takes the unit's address away says so just once, while it has none.
  if (message.pgn == kAddressClaimPgn) return rollCall.OnClaim(message, *BusData());
  if (own == kEverybody) return;
  rollCall.OnHeard(message.source, *BusData());
  if (IsProprietary(message.pgn) && !message.IsOfMaker()) return;

  switch (message.pgn) {
    case kImageOfferPgn:
    case kImagePacketPgn:
    case kImageStatusPgn:
      return updates.OnMessage(message);
    case kBacklightPgn:
      return backlight.OnMessage(message);
    case kWaypointListPgn:
      return TakeSharedWaypoints(message);
    case kGpsSettingsPgn:
      return TakeGpsSettings(message);
    case kSerialNumberPgn:
      if (const auto number = ReadSerialNumber(message, own)) PcLink().SetSerialNumber(*number);
      return;
    default:
      if (!updates.IsReceiving()) HearOfBoat(message);
  }
}

void tDeviceManager::HearOfBoat(const tN2kMessage& message) {
  switch (message.pgn) {
    case kProductInformationPgn:
      return RenameWithAlarms([&] { rollCall.OnProductInformation(message, *BusData()); });
    case kMakerProductPgn:
      RenameWithAlarms([&] { rollCall.OnMakersInformation(message, *BusData()); });
      return updates.LookForUpdate(message);
    case kEngineSettingsPgn:
      return TakeEngineSettings(message);
    case kFluidWarningPgn:
      return TakeFluidWarning(message);
    case kVesselLayoutPgn:
    case kSetVesselLayoutPgn:
      return TakeVesselLayout(message);
    default:
      if (IsSensorPgn(message.pgn)) return sensors.OnMessage(message);
      if (std::ranges::count(kGnssPgns, message.pgn) > 0) TakePosition(message);
  }
}

void tDeviceManager::TakePosition(const tN2kMessage& message) {
  tDeviceIdent sender;
  {
    const auto bus = BusData();
    tN2kDevice* device = bus->DeviceAt(message.source);
    if (!device) return;
    bus->devices.hasNews |= std::exchange(device->state, tDeviceState::Ok) != tDeviceState::Ok;
    sender = device->ident;
  }
  positions.OnMessage(message, sender);
}

void tDeviceManager::TakeGpsSettings(const tN2kMessage& message) {
  const auto bus = BusData();
  tN2kDevice* device = bus->DeviceAt(message.source);
  if (!device || !device->ident.name.IsSameDevice(bus->details.of)) return;
  const auto settings = message.Field<std::uint8_t>(4);
  bus->details.waas = settings ? *settings >> 4 & 3 : tDeviceDetails::NotKnown;
  device->state = tDeviceState::Ok;
  bus->devices.hasNews = true;
}

// ---- from time to time

void tDeviceManager::Beat() {
  const auto isEvery = [beat = ++beats](int ms) { return beat % (ms / kBeatMs) == 0; };
  if (isEvery(1000)) {
    const tBusStatistics statistics = plug.Measure();
    BusData()->statistics = statistics;
  }
  plug.WriteLog();
  // Counts and log are wanted most when the unit cannot get onto the bus; all else can wait.
  if (!hasCalledRoll) return;

  if (isEvery(1000)) {
    sensors.UpdateFigures();
    output.Send();
  }
  if (isEvery(3000)) AgeDevices();
  if (isEvery(30000)) rollCall.AskUnknown(*BusData());
  if (isEvery(2000)) AskForLayout();
  if (isEvery(1000)) OfferSetup();
  if (isEvery(200)) AskAndTell();
  updates.Step();
  const auto bus = BusData();
  rollCall.SendClaimRequest();
}

void tDeviceManager::AskAndTell() {
  if (wantsPositions.exchange(false)) {
    for (const tPgn pgn : kGnssPgns) stack.Send(IsoRequest(pgn));
  }
  backlight.Look();
  const auto bus = BusData();
  if (std::exchange(bus->devices.hasNews, false)) EventGenerator().PostEvent(kBusDataEvent);
  rollCall.SendProductRequest();
}

void tDeviceManager::AgeDevices() {
  {
    const auto bus = BusData();
    for (const std::uint8_t silent : bus->devices.Age(updates.IsSending())) {
      rollCall.AskForClaim(silent);
    }
    if (rollCall.IsComplete()) updates.OnRollCallComplete();
  }
  positions.Review();
}

void tDeviceManager::AskForLayout() {
  const auto bus = BusData();
  if (rollCall.HasLayoutKeeper() && !bus->isLayoutReceived)
    stack.Send(IsoRequest(kVesselLayoutPgn));
}

/** A new sensor says neither which engine nor which tank it measures. The user hears of it as soon as he
 *  has no other dialog open. */
void tDeviceManager::OfferSetup() {
  if (ShownGroup().popups > 0) return;
  const auto bus = BusData();
  for (const tN2kDevice& device : bus->devices) {
    const bool isKnown = std::ranges::any_of(
        offered, [&](const tN2kName& name) { return name.IsSameDevice(device.ident.name); });
    const bool isHeard =
        device.state == tDeviceState::Ok || device.state == tDeviceState::Unconfigured;
    if (isKnown || !isHeard || !device.LacksInstance() || !NeedsInstance(device)) continue;
    offered.push_back(device.ident.name);
    return tGroupManagerProxy().OpenWindowWithData(kSetupDeviceDialog, {device.ident, {}});
  }
}

}  // namespace

bool N2kSend(const tN2kMessage& message) { return DeviceManager().stack.Send(message); }
std::uint8_t N2kOwnAddress() { return DeviceManager().stack.OwnAddress(); }
void N2kRequestPositions() { DeviceManager().wantsPositions = true; }
tSoftwareUpdates& N2kSoftwareUpdates() { return DeviceManager().updates; }

void N2kRequestDeviceInfo(std::uint8_t address) {
  const auto bus = BusData();
  DeviceManager().rollCall.AskForProduct(address);
}

void N2kOpenDevice(const tN2kName& name) {
  const auto bus = BusData();
  bus->details = {.of = name};
  if (const tN2kDevice* device = bus->devices.Find(name))
    N2kRequestDeviceInfo(device->ident.address);
}

void StartDeviceManager() {
  tDeviceManager& manager = DeviceManager();
  SetNetworkState(&manager);
  AddTickDuty(EventTick, 5, [&](int) { manager.Tick(); });
  // The next boat may have other sensors, engines and tanks.
  AddUnitStep(tUnitMoment::SettingsReset, [] {
    kBoatSensors.Save({});
    SonarMember().ForgetSensors();
    const auto bus = BusData();
    bus->fuel = {};
    kFuelSystem.Save({});
    bus->isLayoutReceived = false;  // who remembers them is asked again
  });
  EventGenerator().startUp.Add({tStartUpStep::Navigation,
                                {tComponent::DataStorage, tComponent::Gps},
                                {tStartUpStep::Settings},
                                [&] { manager.Start(); }});
}

void N2kMain() { DeviceManager().Run(); }
