#include "dialogs/setup/units_screen.h"

#include <span>

#include "core/unit_settings.h"
#include "ui/toolkit/drop_down_list.h"

namespace {

using enum tControlKind;

enum { kDistance, kDepth, kTemperature, kVolume, kPressure, kHeading, kTitle };
constexpr tControlTemplate kControls[] = {
    {DropDownList, kDistance, {8, 32, 181, 55}, "Speed / Distance"},
    {DropDownList, kDepth, {200, 32, 181, 55}, "Depth"},
    {DropDownList, kTemperature, {8, 96, 181, 55}, "Temperature"},
    {DropDownList, kVolume, {200, 96, 181, 55}, "Volume##of liquids"},
    {DropDownList, kPressure, {8, 160, 181, 55}, "Pressure"},
    {DropDownList, kHeading, {200, 160, 181, 55}, "Heading##of the units"},
    {Title, kTitle, {}, "Units of Measure"},
};

/** What the user picks from, in the order of the setting's codes. */
template <class T>
struct tUnitList {
  int control;
  T tUnitSettings::*setting;
  std::span<const char* const> names;

  template <std::size_t count>
  tUnitList(int control, T tUnitSettings::*setting, const char* const (&names)[count])
      : control(control), setting(setting), names(names) {
    static_assert(count == static_cast<std::size_t>(T::Count), "the user picks from all units");
  }
};

/** Calls `visit` with each list. */
void ForEachList(const auto& visit) {
  using tUnits = tUnitSettings;
  visit(tUnitList{kDistance, &tUnits::distance, {"Statute", "Nautical", "Metric"}});
  visit(tUnitList{kDepth, &tUnits::depth, {"Feet", "Fathoms", "Meters"}});
  visit(tUnitList{kTemperature, &tUnits::temperature, {"Fahrenheit", "Celsius", "Kelvin"}});
  visit(tUnitList{kVolume, &tUnits::volume, {"Liters", "Gallons"}});
  visit(tUnitList{kPressure,
                  &tUnits::pressure,
                  {"Inches Hg", "Millibars", "Bars", "PSI", "Hectopascals", "Kilopascals"}});
  visit(tUnitList{kHeading, &tUnits::heading, {"True", "Magnetic"}});
}

}  // namespace

tUnitsScreen::tUnitsScreen(const tWindowOrder& order)
    : tSettingsDialog(order, {387, 225}, kUnitSettings.number) {}

void tUnitsScreen::BuildControls() { CreateControls(kControls); }

void tUnitsScreen::Open() {
  const tUnitSettings units = kUnitSettings.Load();
  ForEachList([&](const auto& list) {
    for (const char* name : list.names) Offer(list.control, {name});
    Control<tDropDownList>(list.control).SetSelection(static_cast<int>(units.*list.setting));
  });
}

void tUnitsScreen::TakeChoices() {
  tUnitSettings units = kUnitSettings.Load();
  ForEachList([&](const auto& list) {
    using tChoice = std::remove_reference_t<decltype(units.*list.setting)>;
    units.*list.setting = static_cast<tChoice>(Control<tDropDownList>(list.control).GetSelection());
  });
  const bool metric = units.distance == tDistanceUnit::Metric;
  units.altitude = metric ? tAltitudeUnit::Meters : tAltitudeUnit::Feet;
  units.metric = metric;
  kUnitSettings.Save(units);
}
