#include <algorithm>

#include "core/lengths.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/nav/common/wpt_again.h"
#include "dialogs/nav/tides/sky_times.h"
#include "dialogs/nav/tides/station_screen.h"
#include "dialogs/nav/tides/tide_dialogs.h"
#include "graphics/colours.h"
#include "map/database/info_record.h"
#include "map/search/search_bridge.h"
#include "services/sun_moon/sun_moon_member.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

constexpr int kRows = 6;

const char* NameOf(tTideEvent::tType type) {
  constexpr const char* kNames[] = {"", "High:", "Low:", "Up:", "Down:", "Rise:", "Fall:"};
  return type < std::ssize(kNames) ? kNames[type] : "";
}

/** The lowest and the highest water of a day that has samples, in metres. */
std::pair<float, float> RangeOf(const tTideDay& day) {
  float low = day.samples.front().metres, high = low;
  for (const auto* list : {&day.events, &day.samples}) {
    for (const tTideEvent& event : *list) {
      low = std::min(low, event.metres);
      high = std::max(high, event.metres);
    }
  }
  return {low, high};
}

/** Towards the next high water, or away from the last low one. */
bool IsRising(const tTideDay& day, tTideTime time) {
  bool isRising = day.samples.back().metres > day.samples.front().metres;
  for (const tTideEvent& event : day.events) {
    if (event.type != tTideEvent::High && event.type != tTideEvent::Low) continue;
    if (event.time >= time) return event.type == tTideEvent::High;
    isRising = event.type == tTideEvent::Low;
  }
  return isRising;
}

/** Leaves out the smallest rises and falls that don't fit, and never the day's highest or lowest. */
void FitRows(std::vector<tTideEvent>& events) {
  while (events.size() > kRows) {
    const auto [lowest, highest] = std::ranges::minmax_element(events, {}, &tTideEvent::metres);
    auto smallest = events.end();
    float least = INFINITY;
    for (auto next = events.begin() + 1; next != events.end(); ++next) {
      const float change = std::abs(next->metres - next[-1].metres);
      if (change >= least || next == lowest || next == highest) continue;
      if (next - 1 == lowest || next - 1 == highest) continue;
      smallest = next, least = change;
    }
    events.erase(smallest - 1, smallest + 1);
  }
}

tDayGraph GraphOf(const tTideDay& day) {
  if (day.samples.empty()) return {};
  const auto [low, high] = RangeOf(day);
  const double span = std::max(high - low, 0.001F);
  tDayGraph graph{.zero = -low / span};
  for (const tTideEvent& sample : day.samples) {
    graph.bars.push_back({0, (sample.metres - low) / span,
                          IsRising(day, sample.time) ? kColourRising : kColourFalling});
  }
  return graph;
}

class tTideStationScreen : public tStationScreen {
 public:
  explicit tTideStationScreen(const tWindowOrder& order) : tStationScreen(order, {29, 45}) {
    events = {kTideEvent, kSunMoonEvent, kBlinkEvent};
  }

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {Title, kTitle, {}, "Tides Information"},
        {Label, kHighest, {372, 36, 84, 21}},
        {Label, kLowest, {372, 108, 84, 21}},
        {GroupBox, kUpperBox, {8, 168, 449, 160}, "Daily Highs & Lows:"},
        {GroupBox, kLowerBox, {8, 343, 449, 57}, "Moon Calculations:"},
        {Label, kSetsLabel, {24, 370, 86, 21}},
        {Label, kMoonSets, {116, 370, 107, 21}},
        {Label, kRisesLabel, {232, 370, 95, 21}},
        {Label, kMoonRises, {329, 370, 107, 21}},
        {DropDownList, kMonth, {40, 408, 177, 57}, "Month:"},
        {DropDownList, kDay, {232, 408, 81, 57}, "Day:"},
        {DropDownList, kYear, {328, 408, 97, 57}, "Year:"},
    };
    CreateControls(kControls);
    for (int row = 0; row < kRows; ++row) {
      const tControlTemplate cells[] = {
          {Label, kNames + row, {40, kFirstRow, 96, 21}},
          {Label, kTimes + row, {136, kFirstRow, 110, 21}, "", "", {}, 2},
          {Label, kHeights + row, {268, kFirstRow, 100, 21}, "", "", {}, 2}};
      CreateControls(cells);
    }
  }

  void OnTimer(int event) override {
    tStationScreen::OnTimer(event);
    if (event == kSunMoonEvent) ShowMoon();
    if (event != kTideEvent) return;
    if (const auto day = SearchBridge().tide.Take()) ShowDay(*day);
  }

  void OnHide() override { SearchBridge().tide.Cancel(); }

 private:
  // clang-format off
  enum {
    kHighest = kFirstLabel, kLowest, kSetsLabel, kMoonSets, kRisesLabel, kMoonRises,
    kNames, kTimes = kNames + kRows, kHeights = kTimes + kRows
  };
  // clang-format on
  static constexpr int kFirstRow = 192;

  bool Ask(const tDateTime& noon) override {
    sky = tSkyDay(noon);
    if (const auto* place = InfoOf<tTideStationInfo>(station)) sky.AskMoon(place->position);
    return SearchBridge().RequestTidePrediction(station, noon.ToSeconds(), tDayGraph::kSamples);
  }

  tString HeightText(float metres) const {
    const tMeasure& unit = kUnitSettings.Load().Depth();
    const double height = unit.Shown(metres * kFeetPerMetre);
    return LevelText(height, 1) + " " + Tr(unit.name);
  }

  void ShowDay(tTidePayload day) {
    CutToOneDay(day.samples);
    ShowAnswer(day.name, GraphOf(day));
    if (day.samples.empty()) return;
    const auto [low, high] = RangeOf(day);
    Control(kHighest).SetLabel(HeightText(high));
    Control(kLowest).SetLabel(HeightText(low));
    FitRows(day.events);
    const int rows = static_cast<int>(day.events.size()), pitch = rows > 4 ? 22 : 32;
    for (int row = 0; row < rows; ++row) {
      const tTideEvent& event = day.events[row];
      const int y = Place().top + kFirstRow + pitch * row;
      for (const int id : {kNames, kTimes, kHeights}) {
        Control(id + row).MoveBy(0, y - Control(id + row).GetRect().top);
      }
      Control(kNames + row).SetLabel(Tr(NameOf(event.type)));
      Control(kTimes + row).SetLabel(HourText(tDateTime(event.time)));
      Control(kHeights + row).SetLabel(HeightText(event.metres));
    }
  }

  void ShowMoon() {
    const auto moon = SunMoon().Moon();
    if (!moon) return;
    Control(kSetsLabel).SetLabel(Tr("Sets:"));
    Control(kMoonSets).SetLabel(sky.Told(moon->set));
    Control(kRisesLabel).SetLabel(Tr("Rises:"));
    Control(kMoonRises).SetLabel(sky.Told(moon->rise));
  }

  tSkyDay sky;
};

}  // namespace

void AddTideStationScreen() { AddWindow<tWptAgain<tTideStationScreen>>(kTideStationDialog); }
