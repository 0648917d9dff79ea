#include <optional>
#include <utility>

#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/category_choice.h"
#include "dialogs/nav/common/date_lists.h"
#include "dialogs/nav/common/position_entries.h"
#include "dialogs/nav/tides/sky_times.h"
#include "dialogs/nav/tides/tide_dialogs.h"
#include "map/plotter/shown_map.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "services/sun_moon/sun_moon_member.h"
#include "ui/toolkit/window_factory.h"
#include "userdata/settings/last_position.h"

namespace {

using enum tControlKind;

// clang-format off
enum {
  kMonth, kDay, kYear, kChoose, kTitle, kDateBox, kSunBox, kMoonBox,
  kSunRiseLabel, kSunSetLabel, kMoonRiseLabel, kMoonSetLabel, kPlaceLabel,
  kSunRises, kSunSets, kSunNote, kMoonRises, kMoonSets, kPhase, kLine1, kLine2, kLine3, kPlace
};
constexpr const char* kDateHelp = "Enter the date to use for the sun and moon calculation.";
constexpr int kDigitsFont = 29;
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Sun/Moon Calculations"},
    {GroupBox, kDateBox, {16, 40, 403, 113}, "Date"},
    {DropDownList, kMonth, {32, 72, 169, 57}, "Month", kDateHelp},
    {DropDownList, kDay, {216, 72, 65, 57}, "Day", kDateHelp},
    {DropDownList, kYear, {296, 72, 97, 57}, "Year", kDateHelp},
    {PushButton, kChoose, {432, 80, 193, 41}, "Choose Position",
     "Choose the position to use for the sun and moon calculation."},
    {GroupBox, kSunBox, {16, 168, 196, 297}, "Sun##in the sky"},
    {Label, kSunRiseLabel, {32, 208, 76, 25}, "Rise:##of sun or moon"},
    {Label, kSunRises, {112, 208, 96, 25}},
    {Label, kSunSetLabel, {32, 248, 76, 25}, "Set:"},
    {Label, kSunSets, {112, 248, 96, 25}},
    {Label, kSunNote, {32, 288, 172, 49}},
    {GroupBox, kMoonBox, {224, 168, 196, 297}, "Moon"},
    {Label, kMoonRiseLabel, {240, 208, 76, 25}, "Rise:##of sun or moon"},
    {Label, kMoonRises, {320, 208, 96, 25}},
    {Label, kMoonSetLabel, {240, 248, 76, 25}, "Set:"},
    {Label, kMoonSets, {320, 248, 96, 25}},
    {Label, kPhase, {240, 288, 172, 25}},
    {Label, kLine1, {432, 184, 193, 25}, "", "", {}, 0, kDigitsFont},
    {Label, kLine2, {432, 208, 193, 25}, "", "", {}, 0, kDigitsFont},
    {Label, kLine3, {432, 232, 193, 25}, "", "", {}, 0, kDigitsFont},
    {Label, kPlaceLabel, {432, 304, 193, 25}, "Calculated For"},
    {Label, kPlace, {432, 328, 193, 25}},
};
// clang-format on

constexpr int kSunIcon = 170;

/** Nothing for a unit that has never had one. */
std::optional<tMercatorPoint> BoatPosition() {
  const tGpsFix fix = PresentNow().nav.fix;
  const bool isKnown = fix.valid || fix.Position() != tLastPosition::First().position;
  return isKnown ? std::optional(tMercatorPoint(fix.Position())) : std::nullopt;
}

class tSunMoonScreen : public tWindow {
 public:
  explicit tSunMoonScreen(const tWindowOrder& order) : tWindow(order, tSize{640, 480}) {
    events = {kNavigationEvent, kSunMoonEvent, kGpsSecondEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    date.Show(tDateTime(GPS().Local()));
    followsBoat = !ShownMap().cursorShown;
    place = followsBoat ? BoatPosition() : ShownMap().cursor;
    Control(kPlace).SetLabel(followsBoat ? Tr("Current Position") : Tr("Cursor Position"));
  }

  void OnDataChanged() override {
    for (int id = kSunRises; id <= kPhase; ++id) Control(id).SetLabel({});
    moonIcon = tIconSet::kNoIcon;
    Ask();
  }

  void OnControlChanged(int) override {
    date.KeepInMonth();
    Ask();
  }

  void OnControlActivated(int) override {
    OpenPlacePicker(
        {.requester = tRef<tWindow>(this),
         .label = Tr("Set Position"),
         .help = Tr("Sets the selected waypoint's position as the sun/moon calculation position."),
         .onChoosePlace = [this](const tChosenPlace& chosen) {
           followsBoat = false;
           place = chosen.position;
           Control(kPlace).SetLabel(chosen.name);
           Ask();
         }});
  }

  void OnTimer(int event) override {
    // A screen over this one may ask, too, and only the last who did gets an answer.
    if (ShownAs() == kShowUnderPopup) {
      isCovered = true;
    } else if (date.GoOn(tDateTime(GPS().Local())) || std::exchange(isCovered, false)) {
      if (followsBoat) place = BoatPosition();
      Ask();
    } else if (event == kSunMoonEvent && place) {
      if (const auto sun = SunMoon().Sun()) ShowSun(*sun);
      if (const auto moon = SunMoon().Moon()) ShowMoon(*moon);
    } else if (followsBoat && event == kNavigationEvent) {
      place = BoatPosition();
      Ask();
    }
  }

  void Draw() override {
    Paint();
    Canvas().SetClipRect(Place());
    Canvas().SelectIconSet(0);
    Canvas().DrawIcon(Place().left + 113, Place().top + 391, kSunIcon, true);
    Canvas().DrawIcon(Place().left + 321, Place().top + 391, moonIcon, true);
    DrawControls();  // a list that drops down lies over the pictures
  }

 private:
  void Ask() {
    sky = tSkyDay(date.Read(tDateTime(kSecondsPerDay / 2)));
    if (place) {
      sky.AskSun(*place);
      sky.AskMoon(*place);
    }
    ShowPositionLines(*this, {kLine1, kLine2, kLine3},
                      place ? std::optional(tLatLon(*place)) : std::nullopt);
  }

  void ShowSun(const tSkyTimes& sun) {
    Control(kSunRises).SetLabel(sky.Told(sun.rise));
    Control(kSunSets).SetLabel(sky.Told(sun.set));
    Control(kSunNote).SetLabel(sun.isUpAllDay     ? Tr("Sun is above\nhorizon all day.")
                               : sun.isDownAllDay ? Tr("Sun is below\nhorizon all day.")
                                                  : tString());
  }

  void ShowMoon(const tSkyTimes& moon) {
    Control(kMoonRises).SetLabel(sky.Told(moon.rise));
    Control(kMoonSets).SetLabel(sky.Told(moon.set));
    const tString trend = moon.isWaxing ? Tr("Waxing") : Tr("Waning");
    Control(kPhase).SetLabel(IntText(RoundToInt32(moon.illuminated * 100)) + "% " + trend);
    moonIcon = MoonIcon(moon.illuminated, moon.isWaxing);
  }

  tDateLists date{*this, kMonth, kDay, kYear};
  std::optional<tMercatorPoint> place;
  tSkyDay sky;
  bool followsBoat = false;
  bool isCovered = false;
  int moonIcon = tIconSet::kNoIcon;
};

}  // namespace

void AddSunMoonScreen() { AddWindow<tSunMoonScreen>(kSunMoonDialog); }
