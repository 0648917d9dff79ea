#include "sonar/sonar_task.h"

#include <atomic>

#include "kernel/component_server.h"
#include "kernel/tick.h"
#include "nav/gps/gps.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/sonar_control.h"
#include "services/sensors/sonar_member.h"
#include "sonar/chart/palettes.h"
#include "sonar/logs/sonar_log_recorder.h"
#include "sonar/page_settings.h"
#include "sonar/player/sonar_player.h"
#include "sonar/sonar_manager.h"
#include "storage/file_info.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/shell/unit_steps.h"

namespace {

constexpr int kStepMs = 50;

struct tStepMessage : tMessageOf<tComponent::Sonar, 26> {
  explicit tStepMessage(int elapsedMs) : elapsedMs(elapsedMs) {}
  const int elapsedMs;
};

/** From when the settings and the unit's own files can be read. */
std::atomic<bool> isRunning = false;

class tControlOfServices : public tSonarControl {
  void ChangeSensitivity(int percent) override {
    Sonar().AdjustGain(kChartDisplay, k200kHz, percent);
  }
} control;

void MoveBoat(const tSonarLogPosition& to) {
  GPS().SetSimulatedMotion(tBoatMover::SonarLog, {.position = to.position,
                                                  .course = to.course,
                                                  .speedKnots = to.knots,
                                                  .altitudeFt = to.altitude.value,
                                                  .is3D = to.altitude.isValid});
}

void Step(int elapsedMs) {
  tSonarManager& sonar = Sonar();
  const std::optional<tDepthSpan> span = sonar.Step(elapsedMs);
  if (!span) return;
  if (SonarPlayer().StandsStill()) {
    sonar.FallSilent();
    return sonar.MissPing();
  }
  const auto played = SonarPlayer().NextPing(sonar.GetPingStatus().frequency);
  if (!played) return sonar.MissPing();

  sonar.OnTemperatures(played->celsius);
  sonar.OnSpeed(played->waterKnots, played->isSpeedCalibrated);
  if (played->boat) {
    sonar.OnLogPosition(*played->boat);
    MoveBoat(*played->boat);
    if (kSonarSimulator.Load().on) sonar.SetPosition(tMercatorPoint(played->boat->position));
  }
  tEchoes echoes;
  PlaceSamples(played->ping.samples, played->ping.span, echoes, *span);
  sonar.ProcessPing(echoes, tKnownOfPing{played->ping.depth, played->surfaceEnd});
}

/** A recording names its own places, wherever the boat is now. Made-up water lies where she is. */
void OnFix(const tGpsFix& fix) {
  const tSonarSimulator played = kSonarSimulator.Load();
  if (played.on && played.file != tFileInfo::kNoFile) return;
  Sonar().SetPosition(fix.valid ? std::optional(tMercatorPoint(fix.Position())) : std::nullopt);
}

/** What a service man or a dialog left on when the unit was switched off is off again, and there is no
 *  chart yet that could stand still or that a cursor could point at. */
void TakeOverSettings() {
  kSonarTestOptions.Save({.unused = kSonarTestOptions.Load().unused});
  for (int preset = 0; preset < tSonarPreset::kCount; ++preset) {
    tSonarRange range = kSonarRange.Load(preset);
    range.sonarOn = true;
    kSonarRange.Save(range, preset);
  }
  tSonarChartDataShown shown = kSonarChartDataShown.Load();
  shown.zoneAlarmAdjusting = false;
  kSonarChartDataShown.Save(shown);
  tSonarChartViewState view = kSonarChartViewState.Load();
  view.cursorOn = false;
  kSonarChartViewState.Save(view);
  Sonar().ReloadGainLevels();
}

void Attach() {
  for (int news = 0; news < kSonarNews; ++news) {
    Sonar().Subscribe(static_cast<tSonarNews>(news), 0, EventGenerator().Address());
  }
  isRunning = true;
}

/** A transducer that tells what it is does not hang in a shop. */
void LeaveDemoForTransducer(const tSonarChannelMode&) {
  if (kDetectedTransducer.Load().mode == tSonarChannelMode::Undetected) return;
  if (kDemoModeSetting.Load().on) kDemoModeSetting.Save({false});
}

template <class... tRecords>
void ReloadWhenSaved() {
  (WhenSaved<tRecords>([](const tRecords&) { Sonar().ReloadSettings(); }), ...);
}

}  // namespace

void StartSonarService() {
  ReloadWhenSaved<tSonarPreset, tSonarFeatures, tSonarFilters, tSonarRange, tSonarGrayline,
                  tSonarChartModes, tSonarPalette, tSonarPalettes, tSonarChannelMode,
                  tSonarTestOptions, tSonarLogSettings>();
  WhenSaved<tSonarChannelMode>(LeaveDemoForTransducer);
  WhenSaved<tSonarSimulator>([](auto& simulator) {
    SonarPlayer().SetSimulator(simulator);
    Sonar().SetPosition(std::nullopt);  // of another chart
    SonarMember().ForgetPlayed();
  });
  WhenSaved<tSonarLogSettings>([](auto& settings) { SonarLogRecorder().Apply(settings); });
  LogRecorders().push_back(&SonarLogRecorder());
  SetSonarControl(&control);

  tStartUp& startUp = EventGenerator().startUp;
  startUp.Add({tStartUpStep::Settings, {tComponent::DataStorage}, {}, TakeOverSettings});
  startUp.Add({tStartUpStep::Sonar,
               {tComponent::Sonar, tComponent::Flash},
               {tStartUpStep::Resume, tStartUpStep::Settings},
               Attach});
  AddUnitStep(tUnitMoment::PowerOffBegins, [] { isRunning = false; });
}

void SonarMain() {
  tMailbox mailbox;
  GPS().Subscribe(tGpsNews::Fix, 0, mailbox.Address());
  tComponentServer::Register(tComponent::Sonar, {mailbox.Address(), {1, 0, 0}});
  AddTickDuty(SonarStep, kStepMs, [to = mailbox.Address()](int elapsedMs) {
    if (isRunning && MailCount(to) == 0) Post<tStepMessage>(to, elapsedMs);
  });
  for (;;) {
    mailbox.WaitForMail();
    const auto message = mailbox.GetMail();
    if (!message) continue;
    if (const auto* step = dynamic_cast<tStepMessage*>(message.Get())) Step(step->elapsedMs);
    if (const auto* news = dynamic_cast<tGpsFixMessage*>(message.Get())) OnFix(news->fix);
  }
}
