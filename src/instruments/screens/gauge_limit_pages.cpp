// "Min/Max" and "Thresholds" of "Gauge Setup".
#include "instruments/screens/gauge_page.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/number_spinner.h"

namespace {

using enum tControlKind;

/** One that the user is writing in keeps what he has written so far. */
void ShowNumber(tNumberEntry& entry, int value, int lowest, int highest) {
  if (entry.IsEditing()) return;
  entry.SetFormat(lowest, highest, 0, true);
  entry.SetValue(value);
}

/** Also of a scale that ends at 0. */
int LargestStep(const tDialInfo& dial) {
  return std::max(dial.maxValue, dial.maxValue - dial.minValue);
}

class tGaugeMinMaxWindow : public tGaugePage {
 public:
  explicit tGaugeMinMaxWindow(const tWork& work) : tGaugePage(work, kGaugeMinMaxDialog) {}

  void BuildControls() override {
    CreateControls(kControls);
    for (const int id : {kMinAngle, kMaxAngle, kMinorStep, kMajorStep}) {
      Control(id).SetVisible(IsDial());
      Control<tNumberSpinner>(id).SetWrapping(true);
    }
  }

  void OnDataChanged() override {
    ShowNumber(Control<tNumberEntry>(kMinValue), dial.minValue, -kLargest, kLargest - 1);
    ShowNumber(Control<tNumberEntry>(kMaxValue), dial.maxValue, 1 - kLargest, kLargest);
    ShowSteps(kMinAngle, dial.startAngle, 0, dial.dialstyle == tDialStyle::Counter ? 1 : 360);
    ShowSteps(kMaxAngle, dial.endAngle, 0, 359);
    ShowSteps(kMinorStep, dial.minorStep, 1, dial.majorStep);
    ShowSteps(kMajorStep, dial.majorStep, std::max(dial.minorStep, 1), LargestStep(dial));
  }

 private:
  static constexpr int kLargest = 10000;
  enum { kMinValue, kMaxValue, kMinAngle, kMaxAngle, kMinorStep, kMajorStep, kTitle };
  static constexpr tControlTemplate kControls[] = {
      {NumberEntry, kMinValue, {12, 33, 105, 52}, "Min Value"},
      {NumberEntry, kMaxValue, {126, 33, 105, 52}, "Max Value"},
      {NumberSpinner, kMinAngle, {12, 108, 105, 52}, "Min Angle"},
      {NumberSpinner, kMaxAngle, {126, 108, 105, 52}, "Max Angle"},
      {NumberSpinner, kMinorStep, {12, 183, 105, 52}, "Min Tick"},
      {NumberSpinner, kMajorStep, {126, 183, 105, 52}, "Max Tick"},
      {Title, kTitle, {}, "Min/Max"},
  };

  void ShowSteps(int id, int value, int lowest, int highest) {
    auto& spinner = Control<tNumberSpinner>(id);
    spinner.SetRange(lowest, std::max(highest, lowest));
    spinner.SetValue(value);
  }

  /** Ticks and zones that are too large for the scale come in or, with nothing left of them, go out. With
   *  a wider one they are back as the user had set them: a slip costs neither. */
  void LimitToScale() {
    const auto bringBack = [this](auto part) {
      if (dial.*part != limited.*part) wanted.*part = dial.*part;
      dial.*part = wanted.*part;
    };
    bringBack(&tDialInfo::majorStep);
    bringBack(&tDialInfo::minorStep);
    bringBack(&tDialInfo::zones);
    dial.majorStep = std::min(dial.majorStep, LargestStep(dial));
    dial.minorStep = std::min(dial.minorStep, dial.majorStep);
    for (tGaugeZone& zone : dial.zones) {
      zone.shown = zone.shown && zone.start < dial.maxValue && zone.end > dial.minValue;
      zone.start = std::clamp(zone.start, dial.minValue, dial.maxValue);
      zone.end = std::clamp(zone.end, dial.minValue, dial.maxValue);
    }
    limited = dial;
  }

  bool Take(int id) override {
    if (id >= kMinAngle) {
      int* const fields[] = {&dial.startAngle, &dial.endAngle, &dial.minorStep, &dial.majorStep};
      *fields[id - kMinAngle] = Control<tNumberSpinner>(id).GetValue();
      return true;
    }
    const auto& entry = Control<tNumberEntry>(id);
    if (entry.IsEditing()) return false;
    if (id == kMinValue) {
      dial.minValue = entry.GetValue();
      dial.maxValue = std::max(dial.maxValue, dial.minValue + 1);
    } else {
      dial.maxValue = entry.GetValue();
      dial.minValue = std::min(dial.minValue, dial.maxValue - 1);
    }
    LimitToScale();
    return true;
  }

  tDialInfo wanted, limited;
};

class tGaugeThresholdsWindow : public tGaugePage {
 public:
  explicit tGaugeThresholdsWindow(const tWork& work) : tGaugePage(work, kGaugeThresholdsDialog) {}

  void BuildControls() override {
    std::vector<tControlTemplate> controls = {
        {Title, kTitle, {}, "Thresholds"},
        {GroupBox, kLowerGroup, {9, 30, 223, 148}, "Lower Thresholds"},
        {GroupBox, kUpperGroup, {9, 189, 223, 148}, "Upper Thresholds"},
    };
    for (int id = 0; const tRow& row : kRows) {
      const auto at = [&](int x, int down, int width, int height) {
        return tControlPlace{static_cast<short>(x), static_cast<short>(row.top + down),
                             static_cast<short>(width), static_cast<short>(height)};
      };
      controls.push_back({CheckBox, id + kShown, at(16, 4, 72, 20), row.name});
      controls.push_back({NumberEntry, id + kStart, at(88, 0, 59, 29), "", "", {}, 1});
      controls.push_back({Label, id + kTo, at(147, 5, 22, 20), "to", "", {}, 1});
      controls.push_back({NumberEntry, id + kEnd, at(169, 0, 59, 29), "", "", {}, 1});
      id += kPerRow;
    }
    CreateControls(controls);
  }

  void OnDataChanged() override {
    for (int id = 0; const tRow& row : kRows) {
      const tGaugeZone& zone = dial.zones[row.zone];
      Control<tCheckBox>(id + kShown).SetChecked(zone.shown);
      ShowNumber(Control<tNumberEntry>(id + kStart), zone.start, dial.minValue, dial.maxValue);
      ShowNumber(Control<tNumberEntry>(id + kEnd), zone.end, dial.minValue, dial.maxValue);
      id += kPerRow;
    }
  }

 private:
  enum { kShown, kStart, kTo, kEnd, kPerRow, kLowerGroup = 100, kUpperGroup, kTitle };
  struct tRow {
    tZoneIndex zone;
    const char* name;
    int top;
  };
  static constexpr tRow kRows[] = {{kLowerMinorZone, "Minor:", 72},
                                   {kLowerMajorZone, "Major:", 117},
                                   {kUpperMinorZone, "Minor:", 234},
                                   {kUpperMajorZone, "Major:", 279}};

  bool Take(int id) override {
    tGaugeZone& zone = dial.zones[kRows[id / kPerRow].zone];
    if (id % kPerRow == kShown) {
      zone.shown = Control<tCheckBox>(id).IsChecked();
      return true;
    }
    const auto& entry = Control<tNumberEntry>(id);
    if (entry.IsEditing()) return false;
    const int value = entry.GetValue();
    if (id % kPerRow == kStart) {
      zone.start = value;
      if (zone.end <= value) zone.end = value < dial.maxValue ? value + 1 : value;
    } else {
      zone.end = value;
      if (zone.start >= value) zone.start = value > dial.minValue ? value - 1 : value;
    }
    return true;
  }
};

}  // namespace

tRef<tWindow> MakeMinMaxPage(const tGaugePage::tWork& work) {
  return MakeRef<tGaugeMinMaxWindow>(work);
}

tRef<tWindow> MakeThresholdsPage(const tGaugePage::tWork& work) {
  return MakeRef<tGaugeThresholdsWindow>(work);
}
