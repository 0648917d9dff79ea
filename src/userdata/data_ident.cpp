#include "userdata/data_ident.h"

#include <algorithm>
#include <iterator>

#include "userdata/data_type.h"

namespace {

/** The data types up to `last`, from the row before on, usually come from this source. */
struct tUsualSource {
  int last;
  tDeviceClass source;
};
constexpr tUsualSource kUsualSources[] = {
    {kTrackData, tDeviceClass::Gps},
    {kUnitHoursData, tDeviceClass::Computed},  // navigation, times, trip, clock
    {kSupplyVoltageData, tDeviceClass::Internal},
    {kSpeedData, tDeviceClass::Computed},  // see below
    {kTemperatureData, tDeviceClass::Temperature},
    {kPressureData, tDeviceClass::Internal},
    {kWaterDistanceData, tDeviceClass::Sonar},
    {kVariationData, tDeviceClass::N2kDevice},  // engines, tanks, batteries, attitude
    {kVesselFuelRemainingData, tDeviceClass::Computed},
    {kRadarInterferenceData, tDeviceClass::Radar},
    {kGearData, tDeviceClass::N2kDevice},
};
static_assert(std::end(kUsualSources)[-1].last == kDataTypes - 1, "where does it come from?");

tDeviceClass SpeedSource(int modifier) {
  switch (modifier) {
    case kOverGround:
      return tDeviceClass::Gps;
    case kThroughWater:
      return tDeviceClass::Sonar;
    case kClosingSpeed:
    case kAverageSpeed:
    case kMaximumSpeed:
      return tDeviceClass::Computed;
    default:
      return tDeviceClass::N2kDevice;
  }
}

}  // namespace

tDeviceClass tDataIdent::DefaultDeviceClass() const {
  if (datatype == kSpeedData) return SpeedSource(datamodifier);
  const auto row = std::ranges::find_if(
      kUsualSources, [this](const tUsualSource& usual) { return datatype <= usual.last; });
  const bool isItem = datatype >= 0 && row != std::end(kUsualSources);
  return isItem ? row->source : tDeviceClass::Computed;
}

tDeviceDataIdent::tDeviceDataIdent(int type, int modifier, bool automatic)
    : tDeviceDataIdent(
          tDataIdent{.datatype = type, .datamodifier = static_cast<std::uint8_t>(modifier)}) {
  if (automatic) data.dataflags = tDataIdent::kAutomatic;
}
