#include <algorithm>
#include <cmath>

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/nav/common/compass.h"
#include "dialogs/nav/common/wpt_again.h"
#include "dialogs/nav/tides/sky_times.h"
#include "dialogs/nav/tides/station_screen.h"
#include "dialogs/nav/tides/tide_dialogs.h"
#include "graphics/colours.h"
#include "map/database/info_record.h"
#include "map/search/search_bridge.h"
#include "ui/toolkit/bearing_text.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

constexpr int kRows = 4, kMostSlacks = 6;

bool IsMaximum(const tCurrentEvent& event) {
  return event.type == tCurrentEvent::MaxFlood || event.type == tCurrentEvent::MaxEbb;
}

bool IsSlack(const tCurrentEvent& event) {
  return event.type == tCurrentEvent::SlackBeforeFlood ||
         event.type == tCurrentEvent::SlackBeforeEbb || event.type == tCurrentEvent::Weakest;
}

/** Knots at the top and at the bottom of the graph. */
float ScaleOf(const tCurrentDay& day) {
  float scale = 0.01F;
  for (const tCurrentEvent& event : day.events) {
    if (IsMaximum(event)) scale = std::max(scale, std::abs(event.knots));
  }
  for (const tCurrentEvent& sample : day.samples) scale = std::max(scale, std::abs(sample.knots));
  return scale;
}

tDayGraph GraphOf(const tCurrentDay& day) {
  tDayGraph graph{.zero = 0.5};
  const float scale = ScaleOf(day);
  for (const tCurrentEvent& sample : day.samples) {
    const double knots = sample.type == tCurrentEvent::Vector ? 0 : sample.knots;
    graph.bars.push_back(
        {graph.zero, graph.zero + knots / scale / 2, knots > 0 ? kColourRising : kColourFalling});
  }
  return graph;
}

class tCurrentStationScreen : public tStationScreen {
 public:
  explicit tCurrentStationScreen(const tWindowOrder& order) : tStationScreen(order, {99, 39}) {
    events = {kCurrentEvent, kBlinkEvent};
  }

  void BuildControls() override {
    static constexpr tControlTemplate kControls[] = {
        {Title, kTitle, {}, "Currents Information"},
        {Label, kTopSpeed, {8, 31, 84, 21}, "", "", {}, 2},
        {Label, kSlackLine, {8, 66, 84, 21}, "", "", {}, 2},
        {Label, kBottomSpeed, {8, 101, 84, 21}, "", "", {}, 2},
        {GroupBox, kUpperBox, {8, 152, 449, 81}, "Slack Before"},
        {GroupBox, kLowerBox, {8, 244, 449, 161}, "Daily Max Floods & Ebbs:"},
        {DropDownList, kMonth, {40, 412, 177, 57}, "Month:"},
        {DropDownList, kDay, {232, 412, 81, 57}, "Day:"},
        {DropDownList, kYear, {328, 412, 97, 57}, "Year:"},
    };
    CreateControls(kControls);
    for (int row = 0; row < kRows; ++row) {
      const auto y = static_cast<std::int16_t>(276 + 32 * row);
      const tControlTemplate cells[] = {{Label, kTimes + row, {24, y, 110, 21}, "", "", {}, 2},
                                        {Label, kSpeeds + row, {144, y, 100, 21}, "", "", {}, 2},
                                        {Label, kDirections + row, {254, y, 60, 21}, "", "", {}, 2},
                                        {Label, kKinds + row, {344, y, 100, 21}}};
      CreateControls(cells);
    }
    for (int slack = 0; slack < kMostSlacks; ++slack) {
      const tControlTemplate cell[] = {{Label, kSlacks + slack, {34, 178, 182, 21}}};
      CreateControls(cell);
    }
  }

  void OnTimer(int event) override {
    tStationScreen::OnTimer(event);
    if (event != kCurrentEvent) return;
    if (const auto day = SearchBridge().current.Take()) ShowDay(*day);
  }

  void OnHide() override { SearchBridge().current.Cancel(); }

 private:
  // clang-format off
  enum {
    kTopSpeed = kFirstLabel, kSlackLine, kBottomSpeed, kSlacks, kTimes = kSlacks + kMostSlacks,
    kSpeeds = kTimes + kRows, kDirections = kSpeeds + kRows, kKinds = kDirections + kRows
  };
  // clang-format on

  bool Ask(const tDateTime& noon) override {
    return SearchBridge().RequestCurrentPrediction(station, noon.ToSeconds(), tDayGraph::kSamples);
  }

  tString SpeedText(float knots) const {
    const tMeasure& unit = kUnitSettings.Load().Speed();
    return DecimalText(unit.Shown(std::abs(knots)), 1) + " " + Tr(unit.name);
  }

  /** Flood or ebb: that of a maximum, or the one that follows a slack. */
  tString KindText(const tCurrentEvent& event) const {
    using enum tCurrentEvent::tType;
    if (event.type == Weakest) return {};
    const bool isFlood = event.type == MaxFlood || event.type == SlackBeforeFlood;
    return isFlood ? Tr("Fld") : Tr("Ebb");
  }

  void ShowMaximum(int row, const tCurrentEvent& event) {
    Control(kTimes + row).SetLabel(HourText(tDateTime(event.time)));
    Control(kSpeeds + row).SetLabel(SpeedText(event.knots));
    Control(kKinds + row).SetLabel(KindText(event));
    const auto* info = InfoOf<tCurrentStationInfo>(station);
    if (!info || event.degrees >= kNoCurrentDirection) return;
    const tLatLon place(info->position);
    Control(kDirections + row)
        .SetLabel(
            FormatBearing(tCompass(event.time).Shown(event.degrees * kRadiansPerDegree, place)));
  }

  /** In two columns of two, or of three on a full day. */
  void ShowSlack(int index, bool isFull, const tCurrentEvent& event) {
    const int rows = isFull ? 3 : 2, first = isFull ? 173 : 178, pitch = isFull ? 19 : 27;
    tControl& slack = Control(kSlacks + index);
    slack.MoveBy(Place().left + 34 + 213 * (index / rows) - slack.GetRect().left,
                 Place().top + first + pitch * (index % rows) - slack.GetRect().top);
    slack.SetLabel(HourText(tDateTime(event.time)) + " " + KindText(event));
  }

  void ShowDay(tCurrentPayload day) {
    CutToOneDay(day.samples);
    ShowAnswer(day.name, GraphOf(day));
    if (day.samples.empty()) return;
    for (const int id : {kTopSpeed, kBottomSpeed}) Control(id).SetLabel(SpeedText(ScaleOf(day)));
    Control(kSlackLine).SetLabel(Tr("SWL"));
    while (std::ranges::count_if(day.events, IsMaximum) > kRows) {
      day.events.erase(std::ranges::min_element(day.events, {}, [](const tCurrentEvent& event) {
        return IsMaximum(event) ? std::abs(event.knots) : INFINITY;
      }));
    }
    int maxima = 0, slacks = 0;
    const bool isFull = std::ranges::count_if(day.events, IsSlack) > 4;
    for (const tCurrentEvent& event : day.events) {
      if (IsMaximum(event)) ShowMaximum(maxima++, event);
      if (IsSlack(event) && slacks < kMostSlacks) ShowSlack(slacks++, isFull, event);
    }
  }
};

}  // namespace

void AddCurrentStationScreen() {
  AddWindow<tWptAgain<tCurrentStationScreen>>(kCurrentStationDialog);
}
