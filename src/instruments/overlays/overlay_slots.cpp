#include "instruments/overlays/overlay_slots.h"

#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_storage_proxy.h"

int GetOverlayArrayIndex(tPages pages, const tWindowKey& page) {
  using enum tPages;
  const bool onIce = kPageLayoutSettings.Load().iceLayout;
  const bool isMap = page == kMapPage, isGauges = page == kGaugesPage, isRadar = page == kRadarPage;
  // clang-format off
  switch (pages) {  // a new one takes the next number, and raises kOverlaySlots
    case FullMap:             return kFullMapSlot;
    case MapAndData:          return 1;
    case TwoMaps:             return 2;
    case MapSonarAndSteering: return isMap ? 3 : 4;
    case MapAndSonar:         return isMap ? 5 : 13;
    case MapAndGauges:        return isGauges ? 22 : 23;

    case SonarChart:          return 9;
    case ZoomedSonarChart:    return 10;
    case TwoFrequencies:      return 11;
    case Flasher:             return 12;
    case SonarService:
      if (page == kThirdSonarChartPage) return onIce ? 18 : 16;
      return onIce ? 17 : 15;
    case SonarFlasherAndMap:  return isMap ? 7 : page == kFlasherPage ? 16 : 13;
    case SonarAndGauges:      return isGauges ? 20 : 21;
    case TwoFlashers:         return kTwoFlashersSlot;
    case SonarAndData:        return kSonarAndDataSlot;

    case Steering:            return 7;
    case SteeringAndSonar:    return page == kSteeringPage ? 7 : 14;

    case Radar:               return 24;
    case RadarAndMap:         return isRadar ? 25 : 26;
    case RadarAndSonar:       return isRadar ? 27 : 28;
    case RadarAndGauges:      return isRadar ? 29 : 30;
    case RadarMapAndSonar:    return isRadar ? 31 : isMap ? 32 : 33;
    case AllFour:             return isRadar ? 34 : isMap ? 35 : isGauges ? 37 : 36;

    case Gauges:              return 19;
    // These have no boxes.
    case Satellites: case HardwareTest: case ScreenTest: case Position: case TemperatureGraph:
    case FactoryTest: case SoftwareUpdate:
      return 0;
  }
  // clang-format on
  return 0;
}

int OverlaySlotOf(const tWindowKey& page) {
  const tDataStorageProxy store;
  const int mode = store->GetCurrentMode();
  return GetOverlayArrayIndex(PagesOf(mode, store->GetModeCurrentGroup(mode)), page);
}

int OverlayLimit(int slot) {
  constexpr int kUnusedSlot = 8, kFullGaugesPage = 19;
  return slot == kUnusedSlot ? 0 : slot == kFullGaugesPage ? 16 : 10;
}
