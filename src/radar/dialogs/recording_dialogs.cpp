#include "radar/dialogs/radar_dialog.h"
#include "radar/logs/radar_log_recorder.h"
#include "recordings/log_dialog.h"
#include "recordings/simulator_dialog.h"
#include "storage/file_type.h"
#include "ui/toolkit/window_factory.h"

namespace {

class tRadarLogDialog : public tLogDialog {
 public:
  explicit tRadarLogDialog(const tWindowOrder& order) : tLogDialog(order, {419, 251}, kRadarLog) {}

  void BuildControls() override {
    using enum tControlKind;
    // clang-format off
    static constexpr tControlTemplate kControls[] = {
        {PushButton, kStart, {16, 36, 187, 33}, "Start Logging",
         "Begin logging radar data to a memory device."},
        {PushButton, kBrowse, {216, 36, 187, 33}, "Browse Files",
         "See a list of the files on a memory device."},
        {NameEntry, kName, {16, 80, 387, 56}, "File Name",
         "Enter the file name for the radar data.", {.up = kStart}},
        {DropDownList, kCard, {16, 148, 387, 56}, "MMC Card",
         "Select the MMC card to use for radar data logging."},
        {Label, kTimeLabel, {16, 220, 193, 25}, "Time Remaining:"},
        {Label, kTimeLeft, {224, 220, 169, 25}},
        {Title, kTitle, {}, "Radar Chart Logging"},
    };
    // clang-format on
    CreateControls(kControls);
  }

 private:
  enum { kTimeLabel = kFirstOwnControl, kTitle };
  static constexpr std::int16_t kBlockSize = 300;

  tLog LoadLog() const override {
    const tRadarLogSettings settings = kRadarLogSettings.Load();
    return {settings.on, settings.file};
  }

  void SaveLog(const tLog& log, std::int32_t now) override {
    kRadarLogSettings.Save({.on = log.on, .file = log.path, .begun = now, .blockSize = kBlockSize});
  }

  std::int64_t BytesPerSecond() const override {
    return kBlockSize * tRadarLogRecorder::kSpokesPerSecond;
  }
};

class tRadarSimulatorDialog : public tSimulatorDialog {
 public:
  explicit tRadarSimulatorDialog(const tWindowOrder& order)
      : tSimulatorDialog(order, kTexts, {kRadarLogFile, kDemoRadarLogFile}) {}

 private:
  static constexpr tTexts kTexts = {
      "Radar Simulator",
      "Radar Simulator On",
      "Turns on the radar simulator. The simulator will playback the selected log.",
      "Log Used",
      "Selects the log to playback when the radar simulator is turned on.",
      "Simulates the GPS position from the recorded position if it exists in the radar log file."};

  tPlayedRecording Load() const override { return kRadarSimulator.Load(); }
  void Save(const tPlayedRecording& played) override { kRadarSimulator.Save({played}); }
};

}  // namespace

void AddRadarRecordingDialogs() {
  AddWindow<tRadarLogDialog>(kRadarLogDialog);
  AddWindow<tRadarSimulatorDialog>(kRadarSimulatorDialog);
}
