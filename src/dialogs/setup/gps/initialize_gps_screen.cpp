#include <cmath>

#include "core/geo/rounding.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/date_lists.h"
#include "dialogs/nav/common/position_entries.h"
#include "dialogs/setup/gps/gps_dialogs.h"
#include "nav/gps/gps.h"
#include "nav/present.h"
#include "ui/toolkit/formatted_entry.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

enum { kLine1, kLine2, kLine3, kHemisphere, kTime, kMonth, kDay, kYear, kTitle };
constexpr tControlTemplate kControls[] = {
    {CoordinateEntry, kLine1, {24, 32, 209, 57}, "", "", {}, 0},
    {CoordinateEntry, kLine2, {24, 104, 209, 57}, "", "", {}, 1},
    {CoordinateEntry, kLine3, {24, 176, 209, 57}, "", "", {}, 2},
    {DropDownList, kHemisphere, {24, 248, 209, 57}, "Hemisphere"},
    {FormattedEntry, kTime, {256, 32, 169, 57}, "Local Time"},
    {DropDownList, kMonth, {256, 104, 169, 57}, "Month"},
    {DropDownList, kDay, {256, 176, 65, 57}, "Day"},
    {DropDownList, kYear, {256, 248, 97, 57}, "Year"},
    {Title, kTitle, {}, "Initialize GPS"},
};

/** Tells the receiver roughly where and when it is, so that it knows which satellites to look for. */
class tInitializeGpsScreen : public tWindow {
 public:
  explicit tInitializeGpsScreen(const tWindowOrder& order) : tWindow(order, tSize{449, 329}) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    const tDateTime now(GPS().Local());
    shownPlace = PresentNow().nav.fix.Position();
    position.Show(shownPlace);
    date.Show(now);
    Time().SetFormat(kDateTimeFormats.Load().time);
    Time().SetTime(now);
    shownTime = Entered();
  }

  void OnControlChanged(int id) override {
    isChanged = true;
    if (date.Has(id)) date.KeepInMonth();
  }

  tString Complaint() const override {
    if (!isChanged) return {};
    const tString complaint = position.Complaint();
    return complaint.IsEmpty() && !Time().GetTime() ? Tr("You entered an invalid time.")
                                                    : complaint;
  }

  void TakeEntries() override {
    if (!isChanged) return;
    const tLatLon place = *position.Read();
    if (Entered() != shownTime) {
      const std::int32_t local = Entered().ToSeconds();
      GPS().SetUtc(local - AheadAt(place, local));
    }
    GPS().InitializeReceiver({.position = place, .utc = tDateTime(GPS().Utc()), .isSure = true});
  }

 private:
  /** By the zone of the time that was shown; far away from there, where that is another, by the sun. */
  std::int32_t AheadAt(const tLatLon& place, std::int32_t local) const {
    constexpr double kHourOfSun = kTwoPi / 24;
    const bool isFar = std::abs(std::remainder(place.lon - shownPlace.lon, kTwoPi)) > kHourOfSun;
    return isFar ? RoundToInt32(place.lon / kTwoPi * kSecondsPerDay) : GPS().OffsetAt(local);
  }

  tDateTime Entered() const { return date.Read(*Time().GetTime()); }
  tFormattedEntry& Time() const { return Control<tFormattedEntry>(kTime); }

  tPositionEntries position{*this, {kLine1, kLine2, kLine3}, kHemisphere};
  tDateLists date{*this, kMonth, kDay, kYear};
  tLatLon shownPlace;
  tDateTime shownTime;
  bool isChanged = false;
};

}  // namespace

void AddInitializeGpsScreen() { AddWindow<tInitializeGpsScreen>(kInitializeGpsDialog); }
