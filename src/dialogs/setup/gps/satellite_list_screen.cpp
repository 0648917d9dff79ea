#include <algorithm>

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/unit_settings.h"
#include "dialogs/setup/gps/gps_dialogs.h"
#include "nav/present.h"
#include "nav/serial/serial_settings.h"
#include "ui/toolkit/bearing_text.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

enum { kChannels, kTitle, kFix, kFixLabel, kError, kErrorLabel };
constexpr tControlTemplate kControls[] = {
    {Label, kErrorLabel, {24, 40, 150, 25}, "Position Error:"},
    {Label, kError, {176, 40, 120, 25}},
    {Label, kFixLabel, {344, 40, 121, 25}, "Fix:", "", {}, 2},
    {Label, kFix, {480, 40, 120, 25}},
    {ColumnList, kChannels, {16, 80, 608, 379}},
    {Title, kTitle, {}, "Satellite List"},
};

constexpr int kDigitsFont = 29;
constexpr struct {
  int from, to;
  const char* title;
  int font;
} kColumns[] = {{0, 111, "PRN", kDigitsFont},
                {112, 223, "Elevation##of a satellite", kDigitsFont},
                {224, 335, "Azimuth", kDigitsFont},
                {336, 447, "Tracking", 12},
                {448, 564, "SNR", kDigitsFont}};

/** So many presses of WPT have a workshop's receiver on port 1 stand in for the unit's own, or end that.
 *  A single one is what somebody presses who marks a place. */
constexpr int kServicePresses = 5;

const char* FixName(const tGpsFix& fix) {
  if (!fix.valid) return "None";
  return fix.differential ? "DGPS" : fix.is3D ? "3D" : "2D";
}

tString ErrorText(const tGpsFix& fix) {
  const tMeasure& unit = kUnitSettings.Load().Altitude();  // feet or metres
  const double error = unit.Shown(fix.positionErrorFt);
  if (!fix.valid || error == 0 || error > 9999.49) return "---";
  return DecimalText(error, error <= 99.9 ? 1 : 0) + " " + Tr(unit.name);
}

class tSatelliteListScreen : public tWindow {
 public:
  explicit tSatelliteListScreen(const tWindowOrder& order) : tWindow(order, tSize{640, 480}) {
    events = {kSatellitesEvent, kNavigationEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    for (const auto& [from, to, title, font] : kColumns) {
      List().AddColumn({from, to, Tr(title), font});
    }
    List().SetEnterable(false);  // all twelve channels are in sight
  }

  void OnTimer(int) override { OnDataChanged(); }

  void OnDataChanged() override {
    const tPresent present = PresentNow();
    Control(kError).SetLabel(ErrorText(present.nav.fix));
    Control(kFix).SetLabel(Tr(FixName(present.nav.fix)));
    List().ClearRows();
    for (const tGpsChannel& channel : present.satellites.channels) {
      if (channel.prn != 0) AddRow(channel, present.satellites);
    }
  }

  void OnLeft(bool) override {}
  void OnRight(bool) override {}
  void OnZoomIn(bool) override {}
  void OnZoomOut(bool) override {}

  void OnWpt(bool pressed) override {
    if (pressed || ++servicePresses < kServicePresses) return;
    servicePresses = 0;
    tSerialPortSettings ports = kSerialPortSettings.Load();
    ports.port1GpsIn = !ports.port1GpsIn && !ports.port1.radar;
    kSerialPortSettings.Save(ports);
  }

 private:
  tColumnList& List() const { return Control<tColumnList>(kChannels); }

  void AddRow(const tGpsChannel& channel, const tSatelliteStatus& status) {
    const auto sky =
        std::span(status.satellites).first(std::clamp(status.count, 0, kMostSatellites));
    const auto place = std::ranges::find(sky, channel.prn, &tGpsSatellite::prn);
    const bool isKnown = place != sky.end();
    const tString cells[] = {IntText(channel.prn),
                             isKnown ? FormatBearing(place->elevation) : tString("--°"),
                             isKnown ? FormatBearing(place->azimuth) : tString("---°"),
                             Tr(channel.used ? "Yes" : "No"), IntText(channel.signal)};
    for (int column = 0; const tString& cell : cells) List().AddCell(column++, cell);
  }

  int servicePresses = 0;
};

}  // namespace

void AddSatelliteListScreen() { AddWindow<tSatelliteListScreen>(kSatelliteListDialog); }
