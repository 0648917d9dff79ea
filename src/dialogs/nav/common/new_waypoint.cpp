#include "dialogs/nav/common/new_waypoint.h"

#include "core/geo/position_format.h"
#include "core/geo/rounding.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/boxes.h"
#include "dialogs/nav/map_dialogs.h"
#include "host/clock.h"
#include "n2k/devices/sharing.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/sonar_member.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** For the maps and the other displays, too. */
tStoreResult StoreWaypoint(const tWaypoint& waypoint, int& id) {
  const tStoreResult result = tDataStorageProxy()->AddWaypoint(waypoint, id);
  if (result != kStored) return result;
  ShareWaypoint(waypoint);
  System().PostEvent(kUserDataEvent);
  return result;
}

/** Where the boat is, or was a moment ago: whoever falls overboard under a bridge is near there. */
std::optional<tGpsFix> FixOfBoat() {
  constexpr int kPatienceMs = 60000;
  const tPresent now = PresentNow();
  if (now.nav.fix.valid) return now.nav.fix;
  const bool isRecent =
      now.lastFix.valid && host::TheClock().Milliseconds() - now.lastFixMs <= kPatienceMs;
  return isRecent ? std::optional(now.lastFix) : std::nullopt;
}

}  // namespace

void OpenNewWaypoint(tWindow& parent, const tPickerRequest& request) {
  OpenDialog(parent, kNewWaypointDialog, request);
}

std::optional<tWaypoint> WaypointAtBoat(tWindow& owner) {
  const auto fix = FixOfBoat();
  if (!fix) {
    ShowError(owner, Tr("The current position has not yet been acquired."));
    return std::nullopt;
  }
  tWaypoint waypoint = NewWaypoint(tMercatorPoint(fix->Position()));
  waypoint.altitude = RoundToInt32(fix->altitudeFt);
  const auto guard = Guard();
  const tReading depth = SonarMember().DepthOfPlace(!fix->simulated);
  if (depth.isValid) waypoint.depth = depth.value;
  return waypoint;
}

int AddUserWaypoint(tWindow& owner, const tWaypoint& waypoint) {
  int id = kNoItem;
  const bool isStored = CheckStored(owner, StoreWaypoint(waypoint, id), tStoredItem::Waypoint);
  return isStored ? id : kNoItem;
}

void QuickSaveWaypoint(tWindow& owner) {
  const auto waypoint = WaypointAtBoat(owner);
  if (!waypoint) return System().Beep();
  int id = kNoItem;
  const tStoreResult result = StoreWaypoint(*waypoint, id);
  if (result == kStored) {
    return ShowNote(owner, Tr("%s: %s", {Tr("Waypoint Added"), waypoint->name}), kGlanceMs);
  }
  System().Beep();
  // Somebody may have gone overboard here, so the place can at least be read.
  const auto place =
      tPositionFormat(kPositionSettings.Load()).FormatPositionTwoLines(tLatLon(waypoint->position));
  ShowError(owner,
            StoreErrorText(result, tStoredItem::Waypoint) + "\n\n" + place[0] + "\n" + place[1]);
}
