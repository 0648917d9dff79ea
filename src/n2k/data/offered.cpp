#include "n2k/data/offered.h"

#include "kernel/host/hardware.h"
#include "n2k/data/catalogue.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/page_names.h"

namespace {

bool HasTemperaturePlug(int modifier) {
  constexpr int kPlugs = 3;
  const int plug = modifier - kFirstNumberedTemperature;
  return plug < 0 || plug >= kPlugs || plug < GetModelSensorInputs();
}

/** The page with a chart for each frequency. */
bool ShowsBothFrequencies(const tDataChoice& choice) {
  return PagesOf(choice.mode, choice.group) == tPages::TwoFrequencies;
}

}  // namespace

bool IsDataTypeOffered(const tDeviceDataIdent& item, const tDataChoice& choice) {
  const int type = item.data.datatype;
  if (item.data.dataflags & tDataIdent::kNotOffered) return false;
  const tDataCategory category = GetDataCategory(item);
  if (category == tDataCategory::Fuel) return GetDataValue(item).IsValid();
  const bool isOfReceiver = SubjectOf(item.data) == tSubject::Receiver;
  if (isOfReceiver && kPageLayoutSettings.Load().gpsHidden) return false;

  const bool isOfNetwork = item.device.deviceclass == tDeviceClass::N2kDevice;
  const bool isBox = choice.purpose == tDataChoice::DataBox;
  if (type == kPositionData || type == kLongitudeData) return false;
  if (type == kLatitudeData && choice.purpose == tDataChoice::DataPage) return false;
  // A receiver on the network gives any model a position.
  if (isOfNetwork && category == tDataCategory::Gps) return true;

  // clang-format off
  switch (type) {
    case kKValueData:
    case kNoData:                  return false;
    case kCdiData:                 return !isBox && ModelHasGps();
    case kDateData:                return isBox || choice.isTimeSet;
    case kLocalTimeData:           return true;
    case kInternalTemperatureData:
    case kThermistorData:          return kTestsSetting.Load().on;
    case kSupplyVoltageData:       return GetModelSensorItemOption();
    case kTemperatureData:         return isOfNetwork || HasTemperaturePlug(item.data.datamodifier);
    case kDepthData:               return isOfNetwork || ModelHasSonar();
    case kSecondDepthData:         return ShowsBothFrequencies(choice) && ModelHasSonar();
    case kWaterDistanceData:       return GetSensorOption();
    case kTrimTabsData:            return isBox;
    case kSpeedData:
      if (item.data.datamodifier == kThroughWater) return GetSensorOption();
      [[fallthrough]];
    default:                       return !isOfReceiver || ModelHasGps();
  }
  // clang-format on
}
