#include "n2k/data/computed_values.h"

#include "n2k/data/data_types.h"
#include "n2k/devices/bus_data.h"
#include "nav/navigator/trip_meter.h"
#include "nav/present.h"
#include "services/eventgen/event_generator.h"
#include "services/eventgen/housekeeping.h"

namespace {

// clang-format off
constexpr tDataIdent kComputedDataItems[] = {
    {kBearingData}, {kCdiData}, {kSpeedData, kClosingSpeed}, {kLegCourseData}, {kOffCourseData},
    {kDestinationData}, {kDistanceData}, {kSteerArrowData},
    {kArrivalData}, {kTravelTimeData}, {kUtcArrivalData},
    {kTotalArrivalData}, {kTotalTravelData}, {kTotalUtcArrivalData}, {kTotalDistanceData},
    {kOdometerData}, {kSpeedData, kAverageSpeed}, {kTripDistanceData}, {kSpeedData, kMaximumSpeed},
    {kTripTimeData}, {kDateData}, {kUnitHoursData}, {kLocalTimeData}, {kUtcTimeData},
    {kWaterEconomyData, 0, 0}, {kWaterEconomyData, 0, 1}, {kWaterEconomyData, 0, 2},
    {kGroundEconomyData, 0, 0}, {kGroundEconomyData, 0, 1}, {kGroundEconomyData, 0, 2},
    {kFuelRemainingData, 0, 0}, {kFuelRemainingData, 0, 1}, {kFuelRemainingData, 0, 2},
    {kWaterRangeData}, {kGroundRangeData},
    {kVesselFuelUsedData}, {kVesselTripFuelData}, {kVesselSeasonFuelData}, {kVesselFuelRateData},
    {kVesselWaterEconomyData}, {kVesselGroundEconomyData}, {kVesselFuelRemainingData},
};
// clang-format on

/** A figure that is not valid is still the last one known, which boxes show blinking. */
struct tFigure {
  tFigure(double value, bool isValid) : value(value), isValid(isValid) {}
  tFigure(const tDateTime& moment, bool isValid) : tFigure(moment.ToSeconds(), isValid) {}
  double value;
  bool isValid;
};

tFigure TripFigure(auto tTripData::*figure) {
  const tTripData trip = ShownTrip();
  return tFigure(trip.*figure, kTripCalculator.Load().on || trip.seconds > 0);
}

tFigure NavigatorsFigure(const tDataIdent& item) {
  const auto guard = Guard();
  const tPresent& now = Present();
  const tNavData& nav = now.nav;
  const bool isUnderWay = now.hasLeg && nav.fix.valid;
  const bool knowsArrival = isUnderWay && now.isTimeSet;

  // clang-format off
  switch (item.datatype) {
    case kBearingData:         return {nav.bearing, isUnderWay};
    case kLegCourseData:       return {nav.desiredTrack, now.hasLeg};
    case kOffCourseData:       return {nav.crossTrackError, isUnderWay};
    case kCdiData:
    case kDestinationData:     return {nav.alongTrack, now.hasLeg};
    case kDistanceData:
    case kSteerArrowData:      return {nav.distance, isUnderWay};
    case kArrivalData:         return {now.arrival.leg.local, knowsArrival};
    case kUtcArrivalData:      return {now.arrival.leg.utc, knowsArrival};
    case kTotalArrivalData:    return {now.arrival.route.local, knowsArrival};
    case kTotalUtcArrivalData: return {now.arrival.route.utc, knowsArrival};
    case kTravelTimeData:      return tFigure(now.arrival.leg.secondsToGo, isUnderWay);
    case kTotalTravelData:     return tFigure(now.arrival.route.secondsToGo, isUnderWay);
    case kTotalDistanceData:   return {nav.routeDistance, isUnderWay};
    case kOdometerData:        return {UnitTotals().distance, true};
    case kUnitHoursData:       return {UnitTotals().seconds / 3600.0, true};
    case kTripDistanceData:    return TripFigure(&tTripData::distance);
    case kTripTimeData:        return TripFigure(&tTripData::seconds);
    case kDateData:
    case kLocalTimeData:       return {now.time.local, now.isTimeSet};
    case kUtcTimeData:         return {now.time.utc, now.isTimeSet};
    case kSpeedData:
      if (item.datamodifier == kClosingSpeed) return {nav.vmg, isUnderWay};
      if (item.datamodifier == kAverageSpeed) return TripFigure(&tTripData::averageSpeed);
      if (item.datamodifier == kMaximumSpeed) return TripFigure(&tTripData::fastest);
  }
  // clang-format on
  return {0.0, false};
}

}  // namespace

std::span<const tDataIdent> ComputedDataItems() { return kComputedDataItems; }

bool IsComputed(const tDataIdent& item) {
  return std::ranges::any_of(kComputedDataItems, [&](auto& known) { return known.Matches(item); });
}

tDataValue GetInternalDataValue(const tDataIdent& item) {
  if (CategoryOf(item) == tDataCategory::Fuel) {
    return tDataValue::Of(item, BusData()->fuel.Value(item));
  }
  const tFigure figure = NavigatorsFigure(item);
  tDataValue value{item, figure.value};
  value.SetFlag(tDataIdent::kValid, figure.isValid);
  return value;
}
