#include "pages/data_panels.h"

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "instruments/overlays/overlay_painter.h"
#include "instruments/overlays/overlay_sources.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "n2k/data/value_graphics.h"
#include "n2k/data/value_text.h"
#include "nav/cross_track_bar.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/sonar_member.h"
#include "ui/toolkit/fitted_text.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/water_sensors.h"

namespace {

constexpr int kMargin = 6;

bool IsLit() { return EventGenerator().listeners.BlinkPhase(); }

/** A value as large as its room allows, and a unit beside it. */
class tLargeFigure {
 public:
  void Draw(tCanvas& canvas, const tRect& room, const tString& value, const tString& unit) {
    const tSize size{room.Width() - 2 * kMargin, room.Height()};
    if (value != wantedValue || unit != shownUnit || size != wantedSize) Fit(value, unit, size);
    const tFontMetrics metrics = tGraphics::GetFontMetrics(fitted.font);
    const int x = room.left + (room.Width() - fitted.size.width - UnitRoom()) / 2;
    const int baseline = room.top + (room.Height() + metrics.height) / 2 - metrics.descent;
    canvas.SelectFont(fitted.font);
    canvas.DrawText(x, baseline, fitted.text, kTextBaseline);
    canvas.SelectFont(kUnitFont);
    canvas.DrawText(x + fitted.size.width + kMargin, baseline, unit, kTextBaseline);
  }

 private:
  static constexpr int kUnitFont = 13;

  int UnitRoom() const {
    return shownUnit.IsEmpty() ? 0 : kMargin + tGraphics::GetTextExtent(kUnitFont, shownUnit).width;
  }

  void Fit(const tString& value, const tString& unit, tSize size) {
    wantedValue = value;
    shownUnit = unit;
    wantedSize = size;
    for (const int font : {27, 26, 25, 24, 23, 22, 21, 12}) {
      fitted = FitLine(value, font, size.width - UnitRoom());
      if (fitted.text == value && fitted.size.height <= size.height) return;
    }
  }

  tString wantedValue, shownUnit;
  tSize wantedSize;
  tFittedText fitted;
};

/** They only show: the keys stay with the page beside them. */
class tPanel : public tWindow {
 public:
  explicit tPanel(const tWindowOrder& order) : tWindow(order) {
    selectable = false;
    events = {kBlinkEvent, kNavigationEvent, kDepthEvent};
  }

 protected:
  /** Draws a well and gives its inside. */
  tRect DrawWell(const tRect& at) {
    Canvas().SetLogicalColor(kSlotFill, kColourPage);
    Canvas().DrawBox(at, kBoxSunken);
    Canvas().SetLogicalColor(kSlotFill, kColourWindow);
    return at.Shrunk(2);
  }
};

class tValuePanel : public tPanel {
 public:
  explicit tValuePanel(const tWindowOrder& order) : tPanel(order), chosen(order.data) {
    configurable = true;
    if (chosen.device.deviceclass == tDeviceClass::N2kDevice) events.push_back(kFrameEvent);
  }

  void OnDataChanged() override { style = tValueStyle::OfUser(); }

  void Draw() override {
    const tDeviceDataIdent item = SourceNow(chosen);
    const int type = item.data.datatype;
    {
      const auto guard = Guard();
      style.variation = Present().variation;
      hasTitleBar = type != kDateData || Present().isTimeSet || Key() == kSecondDataPanelPage;
    }
    SetTitle(type == kNoData ? tString() : GetDataDisplayName(GetDataValue(item)));
    Paint();
    const tRect well = DrawWell(Content().Shrunk(2));
    if (type == kSteerArrowData) return DrawArrow(well);

    tFormattedValue shown =
        FormatDataValue(item, style, {.isDataBox = true, .showInvalid = IsLit()});
    if (!shown.isShown) return;
    if (shown.kind == tFormattedValue::Time) SplitOffHalfOfDay(shown);
    figure.Draw(Canvas(), well, shown.value, shown.unit);
  }

 private:
  void DrawArrow(const tRect& well) {
    const auto degrees = SteerDegrees();
    if (!degrees) return figure.Draw(Canvas(), well, "---", {});
    DrawSteerArrow(Canvas(), *degrees, {(well.left + well.right) / 2, (well.top + well.bottom) / 2},
                   std::min(well.Width(), well.Height()) - 2 * kMargin);
  }

  /** "AM" and "PM" are as small as a unit. */
  static void SplitOffHalfOfDay(tFormattedValue& shown) {
    const int blank = shown.value.ReverseFindChar(' ');
    if (blank <= 0 || blank != shown.value.Length() - 3) return;
    shown.unit = shown.value.Mid(blank + 1, blank + 2);
    shown.value.Truncate(blank);
  }

  const tDeviceDataIdent chosen;
  tValueStyle style;
  tLargeFigure figure;
};

class tCdiPanel : public tPanel {
 public:
  explicit tCdiPanel(const tWindowOrder& order) : tPanel(order) {
    configurable = true;
    SetTitle(Tr("CDI Graphic"));
  }

  void Draw() override {
    Paint();
    const tRect well = DrawWell(Content().Shrunk(2));
    const tPresent present = PresentNow();
    if (!present.hasLeg) return dashes.Draw(Canvas(), well, "---", {});

    const double fullScale = kGpsAlarmSettings.Load().offCourseLimit;
    if (fullScale <= 0) return;
    const tRect bar = well.Shrunk(2 * kMargin);
    // The needle is the course line: to the left of a boat that is to the right of it.
    const double part = std::clamp(-present.nav.crossTrackError / fullScale, -2.0, 2.0);
    DrawCrossTrackBar(Canvas(), {bar.left + bar.Width() / 2, bar.top}, {bar.Width(), bar.Height()},
                      RoundToInt32(part * bar.Width() / 2));
  }

 private:
  tLargeFigure dashes;
};

class tDepthPanel : public tPanel {
 public:
  using tPanel::tPanel;

  void OnDataChanged() override { unit = kUnitSettings.Load().Depth(); }

  void Draw() override {
    const tDepthAlarms alarms = [] {
      const auto guard = Guard();
      return SonarMember().alarms;
    }();
    Paint();
    const double shallow = unit.Shown(alarms.Settings().shallowDepth);
    const int whole = ShownShallowLimit(shallow);
    DrawLimit(0, Tr("Shallow"), whole > 0 ? whole : shallow, alarms.IsShallow());
    DrawLimit(1, Tr("Deep"), unit.Shown(alarms.Settings().deepDepth), alarms.IsDeep());
  }

 private:
  /** One that the boat has passed blinks. */
  void DrawLimit(int row, const tString& label, double shown, bool isPassed) {
    const tRect room = Content().Shrunk(2);
    const int top = room.top + row * room.Height() / 2, middle = (room.left + room.right) / 2;
    const tRect well = DrawWell({middle, top + 1, room.right, top + room.Height() / 2 - 2});
    const tFittedText name = FitLine(label, 14, room.Width() / 2 - 2 * kMargin);
    Canvas().SelectFont(name.font);
    Canvas().DrawText(room.left + kMargin, (well.top + well.bottom) / 2, name.text, kTextCapMiddle);
    if (isPassed && !IsLit()) return;
    const bool isPart = shown > 0 && shown < 1;  // a foot on a unit in metres
    figures[row].Draw(Canvas(), well, DecimalText(shown, isPart ? 1 : 0), Tr(unit.name));
  }

  tMeasure unit{1, ""};
  std::array<tLargeFigure, 2> figures;
};

}  // namespace

void AddDataPanels() {
  AddWindow<tValuePanel>(kDataPanelPage);
  AddWindow<tValuePanel>(kSecondDataPanelPage);
  AddWindow<tCdiPanel>(kCdiPage);
  AddWindow<tDepthPanel>(kDepthPanelPage);
}
