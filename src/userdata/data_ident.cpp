#include "userdata/data_ident.h"

#include <algorithm>
#include <iterator>

namespace {

/** The data types up to `last`, from the row before on, usually come from this source. */
struct tUsualSource {
  int last;
  tDeviceClass source;
};
constexpr tUsualSource kUsualSources[] = {
    {5, tDeviceClass::Gps},        // altitude, position, track
    {26, tDeviceClass::Computed},  // navigation, times, trip, clock
    {29, tDeviceClass::Internal},  // the unit's own temperature and voltage
    {30, tDeviceClass::Computed},  // speed: see below
    {31, tDeviceClass::Temperature}, {32, tDeviceClass::Internal},  // pressure
    {35, tDeviceClass::Sonar},                                      // depth, water distance
    {59, tDeviceClass::N2kDevice},  // engines, tanks, batteries, attitude
    {71, tDeviceClass::Computed},   // fuel
    {77, tDeviceClass::Radar},       {86, tDeviceClass::N2kDevice},
};

constexpr int kSpeed = 30;
tDeviceClass SpeedSource(int modifier) {
  switch (modifier) {
    case 0:
      return tDeviceClass::Gps;
    case 1:
      return tDeviceClass::Sonar;
    case 3:
    case 4:
    case 5:
      return tDeviceClass::Computed;
    default:
      return tDeviceClass::N2kDevice;
  }
}

}  // namespace

tDeviceClass tDataIdent::DefaultDeviceClass() const {
  if (datatype == kSpeed) return SpeedSource(datamodifier);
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
