#include "radar/radar_task.h"

#include "core/kernel_lock.h"
#include "kernel/component_server.h"
#include "kernel/task.h"
#include "nav/serial/serial_server.h"
#include "radar/logs/radar_log_recorder.h"
#include "radar/radar_manager.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/radar_member.h"
#include "ui/toolkit/system.h"

namespace {

/** Often enough for the link's time-outs: a unit without a picture to paint stays at rest. */
constexpr int kRestingTickMs = 100;
/** No port is set to a radar; that one has been is noticed by then. */
constexpr int kUnpluggedTickMs = 1000;

struct tBytesMessage : tMessageOf<tComponent::Radar, 37> {
  explicit tBytesMessage(scanner::tBytes bytes) : bytes(bytes.begin(), bytes.end()) {}
  const tByteArray bytes;
};

tMailAddress taskAddress;  // under the kernel lock

template <class... tRecords>
void ApplyWhenSaved() {
  const auto apply = []<class T>(T record) {
    if constexpr (requires { record.Mend(); }) record.Mend();
    Radar().Apply(record);
  };
  (WhenSaved<tRecords>(apply), ...);
}

void TakeOverSettings() {
  // An older version has stored a gain of 0 before there was a radar. Once the unit runs, a user may
  // turn all levels down.
  if (kRadarLevels.Load().of == decltype(tRadarLevels::of)()) kRadarLevels.Save({});
  const auto saveAgain = [](const auto&... records) { (records.Save(records.Load()), ...); };
  saveAgain(kRadarColourScheme, kRadarLevels, kRadarRange, kRadarSpareColours, kRadarInstallation,
            kRadarVrms, kRadarEbls, kRadarGuardZones, kRadarParallelIndex, kRadarAlarmSettings);
  Radar().Resume();
}

/** A scanner that loses its line would go on transmitting, with nobody able to stop it. The port is
 *  still the radar's while this runs. */
void SwitchOffIfUnplugged(const tSerialPortSettings& wanted) {
  constexpr int kLastWordsMs = 200;
  if (wanted.HasRadar() || Radar().GetState() == tRadarState::Off) return;
  Radar().HangUp();
  TaskSleep(kLastWordsMs);
}

void Attach() {
  for (const tRadarNews news : {tRadarNews::Spoke, tRadarNews::NavData}) {
    Radar().Subscribe(news, 0, EventGenerator().Address());
  }
}

}  // namespace

void StartRadarService() {
  SetRadarControl(&Radar());
  SetRadarOnMap(&Radar());
  ApplyWhenSaved<tRadarLevels, tRadarRange, tRadarInstallation, tRadarColourScheme, tRadarVrms,
                 tRadarEbls, tRadarGuardZones, tRadarParallelIndex, tRadarSimulator>();
  WhenSaved<tRadarLogSettings>([](auto& settings) { RadarLogRecorder().Apply(settings); });
  LogRecorders().push_back(&RadarLogRecorder());
  SerialServer().newPortSettings.Listen(SwitchOffIfUnplugged);
  SerialServer().radarData.Listen(
      [](scanner::tBytes bytes) { Post<tBytesMessage>(taskAddress, bytes); });

  tStartUp& startUp = EventGenerator().startUp;
  startUp.Add({tStartUpStep::Settings, {tComponent::DataStorage}, {}, TakeOverSettings});
  startUp.Add({tStartUpStep::Radar,
               {tComponent::Radar},
               {tStartUpStep::Resume, tStartUpStep::Settings, tStartUpStep::Serial},
               Attach});
}

void RadarMain() {
  tMailbox mailbox;
  tRadarManager& radar = Radar();
  {
    tKernelLock lock;
    radar.errands.SetRunner(taskAddress = mailbox.Address());
  }
  tComponentServer::Register(tComponent::Radar, {mailbox.Address(), {1, 0, 0}});
  for (int tickMs = 0;;) {
    radar.errands.Run();
    const int atRestMs = radar.IsPresent() ? kRestingTickMs : kUnpluggedTickMs;
    const int wantedMs = radar.IsSweeping() ? tRadarManager::kSweepMs : atRestMs;
    if (wantedMs != tickMs) {
      System().StopPeriodicTimer(tickMs, mailbox.Address());
      System().StartPeriodicTimer(tickMs = wantedMs, mailbox.Address());
    }
    mailbox.WaitForMail();
    const auto message = mailbox.GetMail();
    if (const auto* tick = dynamic_cast<tPeriodMessage*>(message.Get()))
      radar.OnTick(tick->periodMs);
    if (const auto* line = dynamic_cast<tBytesMessage*>(message.Get())) radar.Receive(line->bytes);
  }
}
