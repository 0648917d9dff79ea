#include "instruments/pages/temperature_graph.h"

#include <cmath>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "graphics/graphics.h"
#include "instruments/pages/temperature_axis.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/sonar_member.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/recordings.h"

namespace {

constexpr int kMinutes = 20;
constexpr int kAxisFont = 19, kLegendFont = 14, kMessageFont = 14;
constexpr int kTick = 3;

struct tSeries {
  const char* name;
  int colour;
};
constexpr tSeries kSeries[] = {{"Water", kColourWaterTemperature},
                               {"Temp2", kColourTemperature2},
                               {"Temp3", kColourTemperature3}};

/** Calls tick(value, isMajor) from one end to the other. */
void ForEachTick(double from, double to, tAxisSteps steps, auto tick) {
  constexpr double kSlack = 1e-6;
  const int perMajor = RoundToInt32(steps.major / steps.minor);
  const int last = TruncateToInt32(std::floor(to / steps.minor + kSlack));
  for (int i = TruncateToInt32(std::ceil(from / steps.minor - kSlack)); i <= last; ++i) {
    tick(i * steps.minor, i % perMajor == 0);
  }
}

class tTemperatureGraph : public tWindow {
 public:
  explicit tTemperatureGraph(const tWindowOrder& order) : tWindow(order) {
    events = {kWaterTemperatureEvent, kBlinkEvent};
  }

  void OnDataChanged() override {
    unit = kUnitSettings.Load().Temperature();
    axis = {unit.Shown(0) - 10, unit.Shown(0) + 10};
  }

  void Draw() override {
    TakeHistory();
    SetTitle(isPresent[1] || isPresent[2] ? tString() : Tr("Temp Graph"));
    Paint();
    const tRect plot = Plot();
    if (plot.IsEmpty()) return;

    tCanvas& canvas = Canvas();
    canvas.PushState();
    canvas.SetLogicalColor(kSlotFill, kColourPage);
    canvas.DrawBox(plot.Shrunk(-2), kBoxSunken);
    canvas.SelectFont(kAxisFont);
    DrawTemperatureAxis(plot);
    DrawTimeAxis(plot);
    DrawLegend(plot);
    canvas.SetClipRect(plot);
    for (std::size_t series = 0; series < std::size(kSeries); ++series) DrawLine(plot, series);
    DrawMessage(plot);
    canvas.PopState();
  }

 private:
  tRect Plot() const {
    const int labels = tGraphics::GetTextExtent(kAxisFont, "-99.9").width;
    const tRect room = Content();
    return {room.left + labels + 10, room.top + 36, room.right - 10, room.bottom - 24};
  }

  /** One sample for each column of the plot. */
  void TakeHistory() {
    const int columns = Plot().Width();
    samples.clear();
    if (columns > 0) {
      const auto guard = Guard();
      tSonarMember& sonar = SonarMember();
      if (std::exchange(keptColumns, columns) != columns) {
        sonar.temperatures.Resize(kMinutes, columns);
        sonar.shownTemperatures.Resize(kMinutes, columns);
      }
      const bool isPractising = kSonarSimulator.Load().on;
      const auto& history = isPractising ? sonar.shownTemperatures : sonar.temperatures;
      samples.assign(history.Samples().begin(), history.Samples().end());
    }

    isPresent = {};
    double coldest = HUGE_VAL, warmest = -HUGE_VAL;
    for (const tSampleHistory::tSamples& sample : samples) {
      for (std::size_t series = 0; series < sample.size(); ++series) {
        const auto degrees = Degrees(sample[series]);
        if (!degrees) continue;
        isPresent[series] = true;
        coldest = std::min(coldest, *degrees);
        warmest = std::max(warmest, *degrees);
      }
    }
    if (coldest <= warmest) axis = tTemperatureAxis::Around(coldest, warmest);
  }

  std::optional<double> Degrees(float sample) const {
    if (sample == tSampleHistory::kNone || !std::isfinite(sample)) return std::nullopt;
    return unit.Shown(sample);
  }

  int RowOf(double degrees, const tRect& plot) const {
    const double part = (degrees - axis.lower) / (axis.upper - axis.lower);
    return plot.bottom - RoundToInt32(part * (plot.Height() - 1));
  }

  void DrawLine(const tRect& plot, std::size_t series) {
    Canvas().SetLogicalColor(kSlotLine, kSeries[series].colour);
    tScreenPoint last;
    bool isJoined = false;
    int x = plot.right - static_cast<int>(samples.size());
    for (const tSampleHistory::tSamples& sample : samples) {
      ++x;
      const double degrees = Degrees(sample[series]).value_or(HUGE_VAL);
      const bool isInside = degrees >= axis.lower && degrees <= axis.upper;
      if (isInside) {
        const tScreenPoint here{x, RowOf(degrees, plot)};
        Canvas().DrawLine(isJoined ? last : here, here, kLine4);
        last = here;
      }
      isJoined = isInside;
    }
  }

  void DrawTemperatureAxis(const tRect& plot) {
    tCanvas& canvas = Canvas();
    const auto label = [&](double degrees, int y) {
      const bool isWhole = std::abs(degrees - std::round(degrees)) < 0.01;
      const bool isSmall = std::abs(degrees) > 0.01 && std::abs(degrees) < 10;
      canvas.DrawText(plot.left - kTick - 4, y, DecimalText(degrees, isWhole && !isSmall ? 0 : 1),
                      kTextRight | kTextCapMiddle);
    };
    const tAxisSteps steps = TemperatureSteps(axis.upper - axis.lower, plot.Height());
    ForEachTick(axis.lower, axis.upper, steps, [&](double degrees, bool isMajor) {
      const int y = RowOf(degrees, plot);
      canvas.SetLogicalColor(kSlotLine, kColourText);
      canvas.DrawHLine(plot.left - 2 - kTick, y, plot.left - 3);
      if (!isMajor || y < plot.top + 14 || y > plot.bottom - 14) return;
      canvas.SetLogicalColor(kSlotLine, kColourPanel);
      canvas.DrawHLine(plot.left, y, plot.right);
      if (degrees >= axis.kLowest && degrees <= axis.kHighest) label(degrees, y);
    });
    if (!axis.isTooHigh || IsLit()) label(std::min(axis.upper, axis.kHighest), plot.top);
    if (!axis.isTooLow || IsLit()) label(std::max(axis.lower, axis.kLowest), plot.bottom);
  }

  void DrawTimeAxis(const tRect& plot) {
    tCanvas& canvas = Canvas();
    const int top = plot.bottom + 3, textTop = top + kTick + 2;
    canvas.SetLogicalColor(kSlotLine, kColourText);
    ForEachTick(0, kMinutes, MinuteSteps(kMinutes, plot.Width()), [&](double ago, bool isMajor) {
      const int x = plot.right - RoundToInt32(ago / kMinutes * (plot.Width() - 1));
      canvas.DrawVLine(x, top, top + kTick - 1);
      if (!isMajor || ago == kMinutes) return;
      canvas.DrawText(x, textTop, IntText(RoundToInt32(ago)), kTextCentred);
    });
    canvas.DrawText(plot.left - 6, textTop, IntText(kMinutes) + " " + Tr("min"));
  }

  void DrawLegend(const tRect& plot) {
    const int font = plot.Width() >= 500 ? kLegendFont : kAxisFont;
    Canvas().SelectFont(font);
    int x = plot.left;
    for (std::size_t series = 0; series < std::size(kSeries) && !samples.empty(); ++series) {
      const auto now = Degrees(samples.back()[series]);
      if (!now) continue;
      const tString text = kSeries[series].name + (" " + DecimalText(*now, 1)) + Tr(unit.name);
      Canvas().SetLogicalColor(kSlotText, kSeries[series].colour);
      Canvas().DrawText(x, plot.top - 19, text, kTextCapMiddle);
      x += std::max(tGraphics::GetTextExtent(font, text).width + 10, plot.Width() / 3);
    }
  }

  void DrawMessage(const tRect& plot) {
    const bool hasData = std::ranges::count(isPresent, true) > 0;
    if (!IsLit() || (hasData && !axis.isTooLow && !axis.isTooHigh)) return;
    Canvas().SelectFont(kMessageFont);
    Canvas().SetLogicalColor(kSlotText, kColourSubdued);
    Canvas().DrawText((plot.left + plot.right) / 2, (plot.top + plot.bottom) / 2,
                      hasData ? Tr("Out of Range") : Tr("No Data"), kTextOnPoint | kTextOutlined);
  }

  static bool IsLit() { return EventGenerator().listeners.BlinkPhase(); }

  tMeasure unit{1, ""};
  tTemperatureAxis axis;  // stays while there are no readings
  int keptColumns = 0;
  std::vector<tSampleHistory::tSamples> samples;
  std::array<bool, std::size(kSeries)> isPresent{};
};

}  // namespace

void AddTemperatureGraph() { AddWindow<tTemperatureGraph>(kTemperatureGraphPage); }
