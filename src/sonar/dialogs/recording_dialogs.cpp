#include <algorithm>

#include "recordings/log_dialog.h"
#include "recordings/simulator_dialog.h"
#include "sonar/dialogs/sonar_dialog.h"
#include "sonar/logs/sonar_log_recorder.h"
#include "storage/file_type.h"
#include "ui/toolkit/slider.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

/** Bytes for a ping. */
constexpr std::int16_t kQualities[] = {100, 125, 150, 175, 200, 250, 300, 400, 500, 1000, 2450};

class tSonarLogDialog : public tLogDialog {
 public:
  explicit tSonarLogDialog(const tWindowOrder& order) : tLogDialog(order, {423, 375}, kSonarLog) {}

  void BuildControls() override {
    using enum tControlKind;
    // clang-format off
    static constexpr tControlTemplate kControls[] = {
        {PushButton, kStart, {24, 40, 173, 33}, "Start Logging",
         "Begin logging sonar chart data to a memory device."},
        {PushButton, kBrowse, {208, 40, 187, 33}, "Browse Files",
         "See a list of the files on a memory device."},
        {NameEntry, kName, {24, 96, 375, 56}, "File Name",
         "Enter the file name for the sonar chart data.", {.up = kStart}},
        {DropDownList, kCard, {24, 168, 375, 56}, "MMC Card",
         "Select the MMC card to use for sonar chart data logging."},
        {Slider, kQuality, {120, 248, 201, 49}, "Chart Quality",
         "Lower quality will allow you to log the chart longer. You can also slow down the chart "
         "speed to fit more log time on a device."},
        {Label, kLow, {40, 264, 65, 25}, "Low"},
        {Label, kHigh, {336, 264, 71, 25}, "High"},
        {Label, kTimeLabel, {24, 328, 193, 25}, "Time Remaining:"},
        {Label, kTimeLeft, {232, 328, 169, 25}},
        {Title, kTitle, {}, "Sonar Chart Logging"},
    };
    // clang-format on
    CreateControls(kControls);
    const auto* stored = std::ranges::lower_bound(kQualities, kSonarLogSettings.Load().blockSize);
    Quality().SetRange(0, std::ssize(kQualities) - 1);
    Quality().SetValue(static_cast<int>(stored == std::end(kQualities) ? std::ssize(kQualities) / 2
                                                                       : stored - kQualities));
  }

  void OnDataChanged() override {
    tLogDialog::OnDataChanged();
    Quality().SetEnabled(!LoadLog().on);
  }

 private:
  enum { kQuality = kFirstOwnControl, kLow, kHigh, kTimeLabel, kTitle };

  tSlider& Quality() const { return Control<tSlider>(kQuality); }

  tLog LoadLog() const override {
    const tSonarLogSettings settings = kSonarLogSettings.Load();
    return {settings.on, settings.file};
  }

  void SaveLog(const tLog& log, std::int32_t now) override {
    kSonarLogSettings.Save({.on = log.on,
                            .file = log.path,
                            .size = now,
                            .blockSize = kQualities[Quality().GetValue()]});
  }

  std::int64_t BytesPerSecond() const override {
    return std::clamp(kQualities[Quality().GetValue()] * 1000 / MsPerLoggedPing(), 1,
                      kSonarLogSettings.Load().limit);
  }
};

class tSonarSimulatorDialog : public tSimulatorDialog {
 public:
  explicit tSonarSimulatorDialog(const tWindowOrder& order)
      : tSimulatorDialog(order, kTexts,
                         {kSonarLogFile, kDemoSonarChartFile, kIceDemoSonarChartFile}) {}

 private:
  static constexpr tTexts kTexts = {
      "Sonar Simulator",
      "Sonar Simulator On",
      "Turns on the sonar simulator. The simulator will playback the selected chart.",
      "Chart Used",
      "Selects the chart to playback when the sonar simulator is turned on.",
      "Simulates the GPS position from the recorded position if it exists in the sonar log file."};

  tPlayedRecording Load() const override { return kSonarSimulator.Load(); }

  void Save(const tPlayedRecording& played) override { kSonarSimulator.Save({played}); }
};

}  // namespace

void AddSonarRecordingDialogs() {
  AddWindow<tSonarLogDialog>(kSonarLogDialog);
  AddWindow<tSonarSimulatorDialog>(kSonarSimulatorDialog);
}
