#include "ui/shell/modes/default_menus.h"

#include "ui/shell/menus/menu_server.h"
#include "ui/toolkit/menu_item_names.h"

namespace {

constexpr int kMain[] = {kScreenItem,           kSoundsItem,        kTransparencyItem,
                         kAlarmsItem,           kRoutePlanningItem, kMyTrailsItem,
                         kCancelNavigationItem, kSonarSetupItem,    kGpsSetupItem,
                         kSystemSetupItem,      kN2kItem,           kSunMoonCalculationsItem,
                         kTripCalculatorItem,   kTimersItem,        kBrowseFilesItem};
constexpr int kSystem[] = {kUnitsItem,
                           kSetLocalTimeItem,
                           kCommunicationsPortItem,
                           kResetOptionsItem,
                           kSimulatorsItem,
                           kDeleteAllMyWaypointsItem,
                           kPopupHelpItem,
                           kChooseViewablePagesItem,
                           kHideGpsFeaturesItem,
                           kSetLanguageItem,
                           kTransferMyDataItem,
                           kCheckFreeStorageItem,
                           kSoftwareInformationItem};
constexpr int kGps[] = {kInitializeGpsItem,  kCoordinateSystemItem, kDatumSelectionItem,
                        kGpsAutoSearchItem,  kSatellitesItem,       kPositionPinningItem,
                        kTrackSmoothingItem, kRequireWaasItem,      kPassiveAntennaItem,
                        kShowWaasAlarmItem,  kAutoGpsSelectionItem};
constexpr int kAlarms[] = {kGpsAlarmsItem, kSonarAlarmsItem, kN2kAlarmsItem};
constexpr int kTimers[] = {kUpTimerItem, kDownTimerItem, kAlarmClockItem};
constexpr int kSonar[] = {kTransducerTypeItem, kSetKeelOffsetItem, kCalibrateWaterSpeedItem,
                          kResetWaterDistanceItem};
constexpr int kN2k[] = {kBusSetupItem, kFuelManagementItem, kN2kAlarmsItem, kWaypointSharingItem,
                        kBacklightSynchronizationItem};
constexpr int kSonarUnitMain[] = {kScreenItem,       kSoundsItem,
                                  kTransparencyItem, kSonarAlarmsItem,
                                  kSonarUnitsItem,   kSonarSetupItem,
                                  kTimersItem,       kResetOptionsItem,
                                  kPopupHelpItem,    kShowGpsFeaturesItem,
                                  kSetLanguageItem,  kEnableRadarPortItem,
                                  kN2kItem,          kSoftwareInformationItem};

constexpr tDefaultMenu kMenus[] = {
    {kMainMenu, kMain},     {kSystemMenu, kSystem}, {kGpsMenu, kGps}, {kAlarmsMenu, kAlarms},
    {kTimersMenu, kTimers}, {kSonarMenu, kSonar},   {kN2kMenu, kN2k},
};
constexpr tDefaultMenu kSonarUnitMenus[] = {
    {kMainMenu, kSonarUnitMain}, {kTimersMenu, kTimers}, {kSonarMenu, kSonar}, {kN2kMenu, kN2k}};

}  // namespace

std::span<const tDefaultMenu> DefaultMenus(bool withGps) {
  if (withGps) return kMenus;
  return kSonarUnitMenus;
}
