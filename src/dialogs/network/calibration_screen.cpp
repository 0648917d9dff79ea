#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/network/device_changes.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "host/clock.h"
#include "n2k/data/catalogue.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/number_spinner.h"
#include "userdata/data_type.h"

namespace {

using enum tControlKind;

enum { kStart, kPoints, kLevel, kConstant, kInstructions, kSteps, kGroup, kTitle };
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Device Calibration"},
    {GroupBox, kInstructions, {12, 27, 457, 193}, "Calibration Instructions"},
    {Label, kSteps, {24, 55, 433, 157}, "Instructions go here..."},
    {GroupBox, kGroup, {12, 226, 457, 109}, "Trim Calibration"},
    {PushButton, kStart, {27, 271, 165, 41}, "Start Calibration"},
    {DropDownList, kPoints, {200, 255, 93, 57}, "Num Pts"},
    {DropDownList, kLevel, {301, 255, 152, 57}, "Fluid Level"},
    {NumberSpinner, kConstant, {29, 258, 217, 58}, "Calibration Constant"},
};

/** By itself it is the screen of a device that has nothing to calibrate. */
class tCalibrationWindow : public tWindow {
 public:
  explicit tCalibrationWindow(const tWindowOrder& order)
      : tWindow(order, tSize{480, 348}), ident(order.data.device) {}

  void BuildControls() override {
    CreateControls(kControls);
    Control(kConstant).SetVisible(false);
  }

 protected:
  /** As it is now: its address may have changed since the screen opened. */
  tN2kDevice Device() const { return GetDataSource(ident); }
  void Offer(std::initializer_list<int> ids) {
    for (const int id : {kStart, kPoints, kLevel, kConstant}) {
      Control(id).SetVisible(std::ranges::count(ids, id) > 0);
    }
  }
  void Offer(std::initializer_list<int> ids, const tString& steps) {
    Offer(ids);
    Control(kSteps).SetLabel(steps);
  }
  /** EXIT gives the calibration up. */
  void Tell(const tString& title, const tString& text, std::function<void()> then = {}) {
    TellFirst(*this, {.text = text, .title = title, .exitGivesUp = true}, std::move(then));
  }
  static tString ErrorText() {
    return Tr("An error ocurred while trying to calibrate the device.");
  }
  void TellOfError() { Tell(Tr("Calibration Error"), ErrorText()); }
  void TellOfSuccess() { Tell(Tr("Calibration Done"), Tr("Calibration Completed")); }

 private:
  const tDeviceIdent ident;
};

tEngineCommand CalibrationCommand(const tN2kDevice& engine, bool begins) {
  tEngineCommand command = EngineCommand(engine, kAdjustCommand);
  command.calibrationStep = begins;
  return command;
}

/** The user confirms both ends of the engine's travel. */
class tEngineTrimCalibration : public tCalibrationWindow {
 public:
  using tCalibrationWindow::tCalibrationWindow;

  void Open() override {
    Offer({kStart},
          Tr("Calibration Steps for Engine Trim:\n  1) Press Start Calibration.\n  2) Raise the "
             "Engines trim to the full up position.\n  3) Verify that the Engine trim is all the "
             "way up.\n  4) Press OKAY to start calibration process.\n  5) Lower the Engine trim "
             "to full down.\n  6) Press OKAY to finish calibration process."));
  }
  void OnControlActivated(int) override {
    Tell(Tr("Calibration Start"), Tr("Please fully raise the Engine trim."),
         [this] { OnRaised(); });
  }

 private:
  void OnRaised() {
    const tN2kDevice engine = Device();
    const tN2kMessage begin = CalibrationCommand(engine, true).Message();
    if (!SendCommand(engine, begin, tDeviceState::Calibrating)) return TellOfError();
    Tell(Tr("Calibrating"), Tr("Please fully lower the Engine trim.."), [this] { OnLowered(); });
  }
  void OnLowered() {
    const tN2kDevice engine = Device();
    if (!SendToDevice(engine, CalibrationCommand(engine, false).Message())) return TellOfError();
    TellOfSuccess();
  }
};

/** The sensor notices by itself when the tabs are down. */
class tTrimTabCalibration : public tCalibrationWindow {
 public:
  using tCalibrationWindow::tCalibrationWindow;

  void Open() override {
    Offer({kStart}, Tr("Calibration Steps for Trim Tab Device:\n  1) Press Start Calibration.\n  "
                       "2) Raise trim tabs to full up position.\n  3) Verify trim tabs are all the "
                       "way up.\n  4) Press OKAY to start calibration process.\n  5) Lower trim "
                       "tabs to full down.\n  6) Wait for device to finish calibration."));
  }
  void OnHide() override { lowerBox = nullptr; }
  void OnControlActivated(int) override {
    StartTimer(0);
    Tell(Tr("Calibration Start"), Tr("Please fully raise trim tabs."), [this] { OnRaised(); });
  }

  void OnTimer(int) override {
    const std::int64_t elapsedMs = host::TheClock().Milliseconds() - startMs;
    const tN2kDevice sensor = Device();
    if (elapsedMs < kSettlingMs) {
      SetDeviceState(sensor, tDeviceState::Calibrating);
      return StartTimer(kLookMs);
    }
    const bool isDone = sensor.state == tDeviceState::Ok;
    const bool hasFailed = sensor.state == tDeviceState::Uncalibrated;
    if (!isDone && !hasFailed && elapsedMs <= kPatienceMs) return StartTimer(kLookMs);
    if (const auto box = std::exchange(lowerBox, nullptr)) box->Close();
    if (isDone) return TellOfSuccess();
    if (hasFailed) return TellOfError();
    Tell(Tr("Calibration Error"),
         Tr("The calibration timed out.  The device may need to be recalibrated."));
  }

 private:
  static constexpr int kBeginCommand = 0;
  static constexpr int kLookMs = 100;
  /** What it says before this time is up, it may have said before it heard the command. */
  static constexpr int kSettlingMs = 1000;
  static constexpr int kPatienceMs = 30000;

  void OnRaised() {
    const tN2kDevice sensor = Device();
    const tTrimTabCommand command{CommandTo(sensor, kBeginCommand)};
    if (!SendCommand(sensor, command.Message(), tDeviceState::Calibrating)) return TellOfError();
    startMs = host::TheClock().Milliseconds();
    lowerBox = ShowNotice(tRef<tWindow>(this), {.title = Tr("Calibrating"),
                                                .text = Tr("Please fully lower trim tabs."),
                                                .icon = kNoticeIcon});
    StartTimer(kLookMs);
  }

  std::int64_t startMs = 0;
  tRef<tMessageBox> lowerBox;
};

/** The tank is filled to one level after the other. */
class tFluidCalibration : public tCalibrationWindow {
 public:
  using tCalibrationWindow::tCalibrationWindow;

  void Open() override {
    Offer({kStart, kPoints, kLevel},
          Tr("Calibration Steps for Fluid Level Device:\n 1) Select number of calibration points "
             "to take.\n 2) Select tank level to calibrate. \n 3) Fill tank to selected tank "
             "level. \n 4) Press Calibrate. \n 5) Repeat for each tank level."));
    Control(kGroup).SetLabel(Tr("Fluid Level Calibration"));
    Control(kStart).SetLabel(Tr("Calibrate"));
    for (const int points : kPointCounts) Points().AddItem(IntText(points));
    Points().SetSelection(0);
    OnControlChanged(kPoints);
  }

  void OnControlChanged(int id) override {
    if (id != kPoints) return;
    Levels().Clear();
    for (int level = 0; level <= kFull; level += Quarters()) Levels().AddItem(Tr(kLevels[level]));
    Levels().SetSelection(0);
  }

  void OnControlActivated(int) override {
    const tN2kDevice sensor = Device();
    const tTankCommand command{.to = CommandTo(sensor, kAdjustCommand),
                               .fluid = GetDeviceFluidType(sensor),
                               .calibrationLevel = Levels().GetSelection() * Quarters(),
                               .calibrationPoints = Points().GetSelection()};
    if (command.fluid == kUnknownFluid) return Beep();
    if (!SendToDevice(sensor, command.Message())) {
      return ShowError(*this, ErrorText(), Tr("Calibration Error"));
    }
    Tell(Tr("Calibration Done"), Levels().GetSelectedText() + " " + Tr("Calibration Completed"));
  }

 private:
  static constexpr int kPointCounts[] = {2, 3, 5};
  static constexpr const char* kLevels[] = {"Empty Level", "1 Qtr Level", "Half Level",
                                            "3 Qtr Level", "Full Level"};
  static constexpr int kFull = 4;

  tDropDownList& Points() const { return Control<tDropDownList>(kPoints); }
  tDropDownList& Levels() const { return Control<tDropDownList>(kLevel); }
  /** From one level to the next. */
  int Quarters() const { return kFull / (kPointCounts[Points().GetSelection()] - 1); }
};

/** The constant goes out when the screen closes. */
class tFuelRateCalibration : public tCalibrationWindow {
 public:
  using tCalibrationWindow::tCalibrationWindow;

  void Open() override {
    Offer({kConstant});
    const tN2kDevice engine = Device();
    const tDataValue* constant = AnyReading(engine, kKValueData);
    Tenths().SetRange(-200, 200);
    Tenths().SetDecimals(1);
    Tenths().SetValue(constant ? static_cast<int>(constant->value * 10) : 0);
    before = Tenths().GetValue();
  }

  void TakeEntries() override {
    constexpr int kStepsATenth = 25;
    if (Tenths().GetValue() == before) return;
    const tN2kDevice engine = Device();
    tEngineCommand command = CalibrationCommand(engine, true);
    command.calibration = Tenths().GetValue() * kStepsATenth;
    SendCommand(engine, command.Message(), tDeviceState::Calibrating);
  }

 private:
  tNumberSpinner& Tenths() const { return Control<tNumberSpinner>(kConstant); }
  int before = 0;
};

}  // namespace

tRef<tWindow> MakeCalibrationScreen(const tWindowOrder& order) {
  switch (GetDataSource(order.data.device).ident.devicetype) {
    case kEngineDevice:
      if (order.data.data.datatype == kFuelRateData) return MakeRef<tFuelRateCalibration>(order);
      return MakeRef<tEngineTrimCalibration>(order);
    case kTrimTabDevice:
      return MakeRef<tTrimTabCalibration>(order);
    case kFluidLevelDevice:
      return MakeRef<tFluidCalibration>(order);
    default:
      return MakeRef<tCalibrationWindow>(order);
  }
}
