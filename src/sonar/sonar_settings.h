#pragma once

#include "sonar/frequency.h"
#include "userdata/settings/recordings.h"
#include "userdata/settings/sonar_chart.h"

// The sonar's own records, beside those of userdata/settings/sonar_chart.h. Saving one puts it to
// work.

// ---- of each preset

inline tFrequency SelectedFrequency(const tSonarFeatures& features) {
  return features.shows50kHz ? k50kHz : k200kHz;
}

constexpr const tSettingsRecord<tSonarFilters>& FiltersRecord(tFrequency frequency) {
  return frequency == k50kHz ? kSonarFilters50kHz : kSonarFilters200kHz;
}

/** The "colorline": the higher it is, the sooner an echo has the colour of the strongest. */
struct tSonarGrayline {
  static constexpr int kHighest = 50;

  tPerDisplay<int> levels = {35, 35, 35};

  void Fields(auto& record) { record.Int16(levels); }
  void Mend();
};
inline constexpr tSettingsRecord<tSonarGrayline> kSonarGrayline200kHz{
    .number = 94, .onSave = TellOwner<tSonarGrayline>};
inline constexpr tSettingsRecord<tSonarGrayline> kSonarGrayline50kHz{
    .number = 95, .onSave = TellOwner<tSonarGrayline>};

constexpr const tSettingsRecord<tSonarGrayline>& GraylineRecord(tFrequency frequency) {
  return frequency == k50kHz ? kSonarGrayline50kHz : kSonarGrayline200kHz;
}

/** The colours of echoes (chart/palettes.h). */
enum class tChartMode : int {
  Grayscale = 0,
  ReverseGrayscale = 1,
  BlueBackground = 2,
  WhiteBackground = 3,
  Nightview = 4,
  IceView = 5,
  User = 6,
  BottomTracking = 7,
  UserRegions = 8,
};

struct tSonarChartModes {
  tPerDisplay<tChartMode> modes = {tChartMode::WhiteBackground, tChartMode::WhiteBackground,
                                   tChartMode::IceView};

  void Fields(auto& record) { record.Int32(modes); }
  void Mend();
};
inline constexpr tSettingsRecord<tSonarChartModes> kSonarChartModes{
    .number = 12, .onSave = TellOwner<tSonarChartModes>};

/** Percent. */
struct tSensitivity {
  int offset = 0;  // from what the automatic gain would choose
  int level = 0;
};

/** The sonar itself keeps it up to date: tSonarManager::AdjustGain. */
struct tSonarSensitivities {
  tPerFrequency<tPerDisplay<tSensitivity>> of = {
      {{{{0, 70}, {0, 70}, {0, 70}}}, {{{0, 95}, {0, 95}, {0, 95}}}}};

  void Fields(auto& record) {
    for (auto& channel : of) {
      for (tSensitivity& one : channel) record.Int16(one.offset, one.level);
    }
  }
  void Mend();
};
inline constexpr tSettingsRecord<tSonarSensitivities> kSonarSensitivities{.number = 77};

// ---- for all presets

/** The user's own texts: not translated. */
struct tSonarPresetNames {
  std::array<tString, tSonarPreset::kCount> names = {
      "User 1",        "User 2",        "Shallow water", "Deep water",
      "Slow trolling", "Fast trolling", "Clear water",   "Brackish water"};

  void Fields(auto& record) { record.Text(names); }
};
inline constexpr tSettingsRecord<tSonarPresetNames> kSonarPresetNames{.number = 109};

/** What a transducer can do. */
struct tSonarChannelMode {
  enum tMode : int { Only200kHz = 0, Only50kHz = 1, Both = 2, Undetected = 3 };

  tMode mode = Both;
  bool highPower = false;

  bool operator==(const tSonarChannelMode&) const = default;
  void Fields(auto& record) { record.Int32(mode).Bool(highPower); }
  void Mend() {
    if (mode < Only200kHz || mode > Undetected) mode = Undetected;
  }
};
/** What a transducer has told of itself. It holds over what the user says. */
inline constexpr tSettingsRecord<tSonarChannelMode> kDetectedTransducer{
    .number = 70,
    .defaults = [] { return tSonarChannelMode{.mode = tSonarChannelMode::Undetected}; },
    .onSave = TellOwner<tSonarChannelMode>};
inline constexpr tSettingsRecord<tSonarChannelMode> kTransducerType{
    .number = 72, .onSave = TellOwner<tSonarChannelMode>};

/** For the service department. All are off again at each start. */
struct tSonarTestOptions {
  bool showsDetection = false;  // the chart shows how much each depth looks like a bottom
  bool noBlanking = false;      // fish symbols lie over their echoes
  bool fixedPeriod = false;
  bool fixedPulseColumn = false;
  bool showsParameters = false;
  bool noAutomaticRange = false;
  bool unused = false;

  void Fields(auto& record) {
    record.Bool(fixedPeriod, showsDetection, noBlanking, showsParameters, fixedPulseColumn,
                noAutomaticRange, unused);
  }
};
inline constexpr tSettingsRecord<tSonarTestOptions> kSonarTestOptions{
    .number = 16, .onSave = TellOwner<tSonarTestOptions>};

/** All that the sonar goes by, with the preset in use. */
struct tSonarSettings {
  int preset = 0;
  tSonarFeatures features;
  tSonarRange range;
  tPerFrequency<tSonarFilters> filters;
  tPerFrequency<tSonarGrayline> grayline;
  tSonarChartModes chartModes;
  tSonarChannelMode transducer;  // never Undetected
  bool isTransducerDetected = false;
  tSonarTestOptions test;
  tSonarLogSettings log;

  static tSonarSettings Load();
};
