#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/trace.h"
#include "dialogs/service/factory/digital_check.h"
#include "dialogs/service/factory/echo_scope.h"
#include "dialogs/service/factory/test_screen.h"
#include "dialogs/service/factory/test_screens.h"
#include "dialogs/service/trade_knowledge.h"
#include "kernel/host/hardware.h"
#include "kernel/host/serial_ports.h"
#include "n2k/data/catalogue.h"
#include "nav/serial/serial_server.h"
#include "services/sensors/own_sensors.h"
#include "services/testservice/tests.h"
#include "sonar/chart/chart_view.h"
#include "sonar/presets.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_type.h"

namespace {

using enum tControlKind;

enum { kDuty200kHz, kDuty50kHz, kDepth, kTemperature, kSpeed, kVoltage };
constexpr tControlTemplate kControls[] = {
    {Slider, kDuty200kHz, {432, 40, 197, 53}, "200kHz Duty"},
    {Slider, kDuty50kHz, {436, 40, 193, 53}, "50kHz Duty"},
    {NameEntry, kDepth, {184, 116, 209, 57}, "Digital Depth"},
    {NameEntry, kTemperature, {184, 196, 209, 57}, "Temp 1"},
    {NameEntry, kSpeed, {184, 276, 209, 57}, "Water Speed"},
    {NameEntry, kVoltage, {184, 352, 209, 57}, "Voltage"},
};

struct tStep {
  enum tKind { Tuning, Sensitivity, NoAmplifier, Digital, SecondDigital };
  static constexpr int kFullLevel = -1;

  tKind kind;
  const char* title;
  tFrequency frequency;
  int pulseSecondWord;
  int level = kFullLevel;  // which of the sensitivities

  bool IsDigital() const { return kind == Digital || kind == SecondDigital; }
};
using enum tStep::tKind;

constexpr tStep kSteps[] = {
    {Tuning, "Sonar Test Mode : 200KHz tuning", k200kHz, 50},
    {Tuning, "Sonar Test Mode : 50KHz tuning", k50kHz, 200},
    {Sensitivity, "200KHz Max Sens (", k200kHz, 50, 0},
    {Sensitivity, "200KHz Max Diagnostic Sens (", k200kHz, 50, 1},
    {Sensitivity, "200KHz MidRange Sens (", k200kHz, 50, 2},
    {Sensitivity, "200KHz MinRange Sens (", k200kHz, 50, 3},
    {Sensitivity, "50KHz Max Sens (", k50kHz, 200, 4},
    {Sensitivity, "50KHz Max Diagnostic Sens (", k50kHz, 50, 5},
    {Sensitivity, "50KHz MidRange Sens (", k50kHz, 50, 6},
    {Sensitivity, "50KHz MinRange Sens(", k50kHz, 50, 7},
    {Digital, "Sonar Test Mode : Digital", k200kHz, 50},
    {SecondDigital, "Sonar Test Mode : Digital 2", k200kHz, 50},
    {NoAmplifier, "200KHz No PA - Max Sens (", k200kHz, 50, 0},
    {NoAmplifier, "50KHz No PA - Max Sens (", k50kHz, 200, 4},
};
constexpr int kStepCount = static_cast<int>(std::size(kSteps));

bool ModelHas(const tStep& step) {
  if (step.frequency == k50kHz) return GetModelSonarOption() == tSonarOption::DualFrequency;
  return step.kind != SecondDigital || !GetModelSonarCalibration();
}

/** Nothing automatic, and nothing filtered. */
void ShowEchoesAsTheyAre() {
  ChangeOfPreset(kSonarRange, [](tSonarRange& range) {
    range = {.lowerLimit = 60, .autoRange = false, .pingSpeed = range.pingSpeed};
  });
  for (const tFrequency frequency : kFrequencies) {
    SaveOfPreset(FiltersRecord(frequency), {.autoSensitivity = false, .noiseRejection = 0});
    ChangeOfPreset(GraylineRecord(frequency), [](auto& line) { line.levels[kChartDisplay] = 25; });
  }
  Sonar().SetFixedPingParameters(true);
  kTransducerType.Save({.mode = tSonarChannelMode::Both, .highPower = true});
}

void ReopenPorts() { SerialServer().ApplyPortSettings(kSerialPortSettings.Load()); }

class tSonarTestScreen : public tTestScreen {
 public:
  explicit tSonarTestScreen(const tWindowOrder& order) : tTestScreen(order) {
    events = {kDepthEvent, kWaterTemperatureEvent, kWaterSpeedEvent, kSonarColumnEvent};
  }

  void BuildControls() override { CreateReadouts(kControls); }
  void Open() override;
  void OnDataChanged() override { ApplyStep(); }
  void OnTimer(int) override { TakeReadings(); }
  void Draw() override;

  void OnUp(bool pressed) override { Walk(-1, pressed); }
  void OnDown(bool pressed) override { Walk(1, pressed); }
  void OnLeft(bool pressed) override { Trim(-1, pressed); }
  void OnRight(bool pressed) override { Trim(1, pressed); }
  void OnMenu(bool pressed) override;
  void OnPages(bool pressed) override;
  void OnZoomIn(bool pressed) override;
  void OnZoomOut(bool) override {}
  void OnEnt(bool) override {}
  void OnExit(bool pressed) override;

 private:
  const tStep& Step() const { return kSteps[current]; }
  tDigitalCheck Check() const {
    return {GetModelSonarCalibration(), GetModelSensorInputs() >= 2, Step().kind == SecondDigital};
  }
  void Walk(int by, bool pressed);
  void Trim(int by, bool pressed);
  void ApplyStep();
  void SetPing(int sensitivity);
  void TakeReadings();

  int current = 0;
  std::array<std::int16_t, 8> sensitivities = kDefaultTuningLevels;
  int pagesPresses = 0;
  bool arePortsClosed = false;
  bool hasFirstPoint = false;  // of the temperature calibration
  tBenchReadings readings;
  tEchoScope scope;
  tSonarChartView chart;
};

/** The sonar would hear the ports. */
void tSonarTestScreen::Open() {
  SerialServer().receiver.Close();
  tSerialPorts::CloseAll();
}

void tSonarTestScreen::Walk(int by, bool pressed) {
  if (pressed) return;
  if (IsInCycle()) {
    do {
      current = (current + by + kStepCount) % kStepCount;
    } while (!ModelHas(Step()));
  }
  ApplyStep();
}

void tSonarTestScreen::OnMenu(bool pressed) {
  if (pressed) return;
  current = 0;
  ApplyStep();
}

void tSonarTestScreen::OnPages(bool pressed) {
  if (pressed) return Beep();
  pagesPresses = std::min(pagesPresses + 1, kPagesPressesToTrim);
}

void tSonarTestScreen::Trim(int by, bool pressed) {
  if (pressed) return Beep();
  if (pagesPresses < kPagesPressesToTrim || Step().kind != Sensitivity) return;
  std::int16_t& percent = sensitivities[Step().level];
  percent = static_cast<std::int16_t>(std::clamp(percent + by, 0, 100));
  ApplyStep();
}

void tSonarTestScreen::ApplyStep() {
  const tStep& step = Step();
  const bool hasLevel = step.level != tStep::kFullLevel;
  const int sensitivity = hasLevel ? sensitivities[step.level] : 100;
  ShowEchoesAsTheyAre();
  if (std::exchange(arePortsClosed, !step.IsDigital()) == step.IsDigital()) {
    step.IsDigital() ? ReopenPorts() : tSerialPorts::Close(1);
  }
  SetPing(sensitivity);

  SetTitle(hasLevel ? step.title + IntText(sensitivity) + "%)" : step.title);
  const bool showsDuty = step.kind == Tuning && !IsInCycle();
  const int duty = step.frequency == k200kHz ? kDuty200kHz : kDuty50kHz;
  for (const int id : {kDuty200kHz, kDuty50kHz}) Control(id).SetVisible(showsDuty && id == duty);
  if (showsDuty) {
    Control(duty).SetFocusable(true);
    SetFocus(duty);
  }
  for (const int id : {kDepth, kTemperature, kSpeed, kVoltage}) {
    Control(id).SetVisible(step.IsDigital());
  }
  RequestFullRedraw();
  if (!step.IsDigital()) return;
  TakeReadings();
  const tString complaint = Check().Complaint(readings);
  if (!complaint.IsEmpty()) ShowError(*this, complaint);
}

void tSonarTestScreen::SetPing(int sensitivity) {
  const tStep& step = Step();
  const bool isTunedAlone = step.kind == Tuning && !IsInCycle();
  Sonar().SetTestPing({.frequency = step.frequency,
                       .pulseLength = step.kind == NoAmplifier ? 0 : 200,
                       .periodMs = 100,
                       .outputLevel = kDefaultLcdLevels[2],
                       .pulseSecondWord = isTunedAlone ? 50 : step.pulseSecondWord,
                       .sampleInterval = isTunedAlone ? 72 : 20,
                       .sensitivity = sensitivity});
}

void tSonarTestScreen::TakeReadings() {
  const auto read = [](int type, int modifier) {
    return GetDataValue(tDeviceDataIdent(DataIdent(type, modifier)), true);
  };
  const auto takeIfValid = [](const tDataValue& reading, double& to) {
    if (reading.IsValid()) to = reading.value;
  };
  takeIfValid(read(kDepthData, 0), readings.depth);
  takeIfValid(read(kTemperatureData, kTemperaturePlugs[0]), readings.temperature1);
  takeIfValid(read(kTemperatureData, kTemperaturePlugs[1]), readings.temperature2);
  readings.speed = read(kSpeedData, kThroughWater).value;
  readings.centivolts = Tests().Supply().centivolts;

  SetField(kDepth, FormatDoubleFitted(readings.depth, 5, 2));
  SetField(kSpeed, FormatDoubleFitted(readings.speed, 5, 2));
  SetField(kTemperature, DecimalText(readings.temperature1, 1) + "°");
  SetField(kVoltage, DecimalText(readings.centivolts / 100.0, 2));
}

/** Takes a point of the temperature plugs' calibration. */
void tSonarTestScreen::OnZoomIn(bool pressed) {
  const tDigitalCheck check = Check();
  if (pressed || check.isCalibrated) return;
  if (!check.HasTemperatures(readings)) return BeepOnce();
  if (check.isSecondRound && !hasFirstPoint) {
    return ShowError(*this, Tr("Must calibrate from first digital screen first"));
  }
  hasFirstPoint = true;
  DbgPrintf("Temperature point %d: %.1f, %.1f", check.isSecondRound ? 2 : 1, readings.temperature1,
            readings.temperature2);
}

void tSonarTestScreen::OnExit(bool pressed) {
  if (pressed) return;
  Sonar().SetFixedPingParameters(false);
  ChangeOfPreset(kSonarRange, [](tSonarRange& range) { range.sonarOn = false; });
  ReopenPorts();
  tTestScreen::OnExit(pressed);
}

void tSonarTestScreen::Draw() {
  const tStep& step = Step();
  Paint();
  if (step.kind == Tuning) {
    scope.Draw(Canvas(), step.frequency);
  } else if (!step.IsDigital()) {
    chart.Draw(Canvas(), Content(), {.frequency = step.frequency, .pingRows = Content().Height()});
  }
  DrawControls();
}

}  // namespace

void AddSonarTest() { AddWindow<tSonarTestScreen>(kSonarTestDialog); }
