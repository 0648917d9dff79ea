#include "n2k/devices/fuel_computer.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "n2k/data/data_types.h"

namespace {

using tMaybe = std::optional<double>;

bool IsSet(const tN2kName& source) { return source != tN2kName::Any(); }

tMaybe Reading(const tN2kDeviceList& devices, const tN2kName& source, const tDataIdent& what) {
  const tN2kDevice* device = devices.Find(source);
  return device ? device->values.Reading(what) : std::nullopt;
}

tMaybe Economy(tMaybe knots, tMaybe gallonsAnHour) {
  if (!knots || !gallonsAnHour) return std::nullopt;
  return *gallonsAnHour > 0 ? *knots / *gallonsAnHour : 0;
}

tMaybe Range(tMaybe knots, tMaybe hours) {
  return knots && hours ? tMaybe(*knots * *hours) : std::nullopt;
}

/** What has been used stays used, whether its sensor still speaks or not. */
tMaybe SumOfUsed(const auto& parts, auto figure) {
  double sum = 0;
  bool isHeard = false;
  for (const auto& part : parts) {
    sum += (part.*figure).last.value_or(0);
    isHeard |= (part.*figure).isHeard;
  }
  return isHeard ? tMaybe(sum) : std::nullopt;
}

/** What flows or is left now. Nobody knows it while a part is silent that had some of it. */
tMaybe SumOfPresent(const auto& parts, auto figure) {
  const bool isUnknown = std::ranges::any_of(
      parts, [=](auto& part) { return !(part.*figure).isHeard && (part.*figure).last > 0; });
  return isUnknown ? std::nullopt : SumOfUsed(parts, figure);
}

tBoatPlace OtherOfTwo(tBoatPlace tank) { return tank == kPortPlace ? kStarboardPlace : kPortPlace; }

/** New sensors of ours have no number yet, but there is one for each engine or tank. */
int CountAlike(const tDataIdent& reading, const tN2kDevice& sensor, const tN2kDeviceList& devices) {
  const tDataIdent ofAny{reading.datatype, reading.datamodifier, tDataIdent::kAnyOne,
                         tDataIdent::kWildcard};
  return static_cast<int>(std::ranges::count_if(devices, [&](const tN2kDevice& device) {
    return NeedsInstance(device) && device.ident.devicetype == sensor.ident.devicetype &&
           device.values.Reading(ofAny);
  }));
}

}  // namespace

void tFuelComputer::SetLayout(tVesselLayout wanted) {
  isLayoutTold = true;
  Arrange(wanted);
}

void tFuelComputer::Restore(const tFuelSystem& kept) {
  capacities = {kept.port, kept.centre, kept.starboard};
  isLayoutTold = std::ranges::any_of(capacities, [](double gallons) { return gallons > 0; });
  Arrange({kept.layout});
  hasFlowSensor = kept.hasFlowSensor;
  portAhead = kept.portAhead;
}

tFuelSystem tFuelComputer::ToKeep() const {
  return {layout.code,
          capacities[kPortPlace],
          capacities[kCentrePlace],
          capacities[kStarboardPlace],
          hasFlowSensor,
          portAhead};
}

void tFuelComputer::GrowLayout(const tDataIdent& reading, const tN2kDevice& from,
                               const tN2kDeviceList& devices) {
  const bool isOfEngine = SubjectOf(reading) == tSubject::Engine;
  const bool isOfTank = reading.datatype == kLevelData && reading.datamodifier == kFuelFluid;
  if (!isOfEngine && !isOfTank) return;
  const int numbered = reading.datainstance < kBoatPlaces ? reading.datainstance + 1 : 0;
  const int heard = std::max(numbered, CountAlike(reading, from, devices));
  Arrange(tVesselLayout::For(std::max(layout.Engines(), isOfEngine ? heard : 0),
                             std::max(layout.Tanks(), isOfTank ? heard : 0)));
}

void tFuelComputer::Arrange(tVesselLayout wanted) {
  if (wanted == layout) return;
  layout = wanted;
  engines = {};
  tanks = {};
  hasFlowSensor = {};
  portAhead = 0;
}

double tFuelComputer::CapacityFor(const tDataIdent& remaining) const {
  double gallons = 0;
  for (int instance = 0; instance < layout.Tanks(); ++instance) {
    if (remaining.datatype == kFuelRemainingData && remaining.datainstance != instance) continue;
    gallons += capacities[*PlaceOfInstance(instance, layout.Tanks())];
  }
  return gallons;
}

void tFuelComputer::NoteSource(const tDataIdent& reading, const tN2kDevice& from,
                               const tN2kDeviceList& devices) {
  if (!isLayoutTold) GrowLayout(reading, from, devices);
  const int instance = reading.datainstance;
  const auto engine = PlaceOfInstance(instance, layout.Engines());
  const auto tank = PlaceOfInstance(instance, layout.Tanks());
  if (reading.datatype == kFuelRateData && engine) {
    engines[*engine].rateSource = from.ident.name;
  } else if (reading.datatype == kFuelUsedData && engine) {
    const bool isSecondBest = from.ident.devicetype == kStorageDevice &&
                              devices.HasTypeAndInstance(kFuelFlowDevice, instance);
    if (!isSecondBest) engines[*engine].flowSource = from.ident.name;
    hasFlowSensor[*engine] = true;
  } else if (reading.datatype == kLevelData && reading.datamodifier == kFuelFluid && tank) {
    tanks[*tank].levelSource = from.ident.name;
  }
}

const tN2kDevice* tFuelComputer::FlowSensor(tBoatPlace engine,
                                            const tN2kDeviceList& devices) const {
  return devices.Find(engines[engine].flowSource);
}

const tN2kDevice* tFuelComputer::LevelSensor(tBoatPlace tank, const tN2kDeviceList& devices) const {
  return devices.Find(tanks[tank].levelSource);
}

void tFuelComputer::Update(const tN2kDeviceList& devices, tSpeeds own) {
  speeds = own;
  if (IsSet(speedSource) && !devices.Find(speedSource)) speedSource = tN2kName::Any();
  if (IsSet(speedSource)) {
    speeds.water = Reading(devices, speedSource, DataIdent(kSpeedData, kThroughWater));
  }
  for (int instance = 0; instance < layout.Engines(); ++instance) {
    tEngine& engine = engines[*PlaceOfInstance(instance, layout.Engines())];
    const auto of = [&](const tN2kName& source, int type) {
      return Reading(devices, source, DataIdent(type, 0, instance));
    };
    engine.rate.Take(of(engine.rateSource, kFuelRateData));
    engine.used.Take(of(engine.flowSource, kFuelUsedData));
    engine.tripUsed.Take(of(engine.flowSource, kTripFuelData));
    engine.seasonUsed.Take(of(engine.flowSource, kSeasonFuelData));
  }
  // Another display may have told the sensor that both were filled.
  const double used = SumOfUsed(engines, &tEngine::used).value_or(std::abs(portAhead));
  portAhead = std::clamp(portAhead, -used, used);
  for (int instance = 0; instance < layout.Tanks(); ++instance) {
    const tBoatPlace place = *PlaceOfInstance(instance, layout.Tanks());
    const double capacity = capacities[place];
    tTank& tank = tanks[place];
    const tMaybe level =
        Reading(devices, tank.levelSource, DataIdent(kLevelData, kFuelFluid, instance));
    const tMaybe drawn = DrawnFrom(place);
    // Who has used more than there was has filled up without telling.
    if (capacity <= 0) {
      tank.remaining = {};
    } else if (drawn && *drawn <= capacity) {
      tank.remaining.Take(capacity - *drawn);
    } else {
      tank.remaining.Take(level >= 0 ? tMaybe(capacity * *level / 100) : std::nullopt);
    }
  }
}

std::optional<double> tFuelComputer::DrawnFrom(tBoatPlace tank) const {
  if (HasTankForEachEngine()) return engines[tank].used.Now();
  if (!HaveAllTold(&tEngine::used)) return std::nullopt;
  const tMaybe used = SumOfUsed(engines, &tEngine::used);
  if (!used || layout.Tanks() == 1) return used;
  const auto room = [this](tBoatPlace place) {
    return capacities[place] > 0 ? capacities[place] : std::numeric_limits<double>::max();
  };
  // What one of the two cannot have given came from the other.
  const double share = (*used + (tank == kPortPlace ? -portAhead : portAhead)) / 2;
  return std::max(std::min(share, room(tank)), *used - room(OtherOfTwo(tank)));
}

void tFuelComputer::OnRefuelled(tBoatPlace tank, double gallons) {
  const double lacks = std::max(DrawnFrom(tank).value_or(0) - gallons, 0.0);
  const double otherLacks = DrawnFrom(OtherOfTwo(tank)).value_or(0);
  portAhead = tank == kPortPlace ? otherLacks - lacks : lacks - otherLacks;
}

bool tFuelComputer::HaveAllTold(tFigure tEngine::*figure) const {
  for (int instance = 0; instance < layout.Engines(); ++instance) {
    if (!(engines[*PlaceOfInstance(instance, layout.Engines())].*figure).last) return false;
  }
  return true;
}

std::optional<double> tFuelComputer::TotalRate() const {
  return SumOfPresent(engines, &tEngine::rate);
}

std::optional<double> tFuelComputer::TotalRemaining() const {
  return SumOfPresent(tanks, &tTank::remaining);
}

std::optional<double> tFuelComputer::HoursLeft() const {
  const tMaybe rate = TotalRate();
  const tMaybe remaining = TotalRemaining();
  if (!rate || !remaining || !HaveAllTold(&tEngine::rate)) return std::nullopt;
  if (*rate <= 0) return 0;
  if (!HasTankForEachEngine()) return *remaining / *rate;
  double hours = std::numeric_limits<double>::max();
  for (int place = 0; place < kBoatPlaces; ++place) {
    const double burnt = engines[place].rate.Now().value_or(0);
    if (burnt <= 0) continue;
    const tMaybe left = tanks[place].remaining.Now();
    if (!left) return std::nullopt;
    hours = std::min(hours, *left / burnt);
  }
  return hours;
}

std::optional<double> tFuelComputer::Value(const tDataIdent& item) const {
  const auto engine = PlaceOfInstance(item.datainstance, layout.Engines());
  const auto tank = PlaceOfInstance(item.datainstance, layout.Tanks());
  switch (item.datatype) {
    case kWaterEconomyData:
      return engine ? Economy(speeds.water, engines[*engine].rate.Now()) : std::nullopt;
    case kGroundEconomyData:
      return engine ? Economy(speeds.ground, engines[*engine].rate.Now()) : std::nullopt;
    case kFuelRemainingData:
      return tank ? tanks[*tank].remaining.Now() : std::nullopt;
    case kWaterRangeData:
      return Range(speeds.water, HoursLeft());
    case kGroundRangeData:
      return Range(speeds.ground, HoursLeft());
    default:
      return VesselValue(item.datatype);
  }
}

std::optional<double> tFuelComputer::VesselValue(int type) const {
  int rateSources = 0;
  int flowSources = 0;
  int fuelSources = 0;
  for (int place = 0; place < kBoatPlaces; ++place) {
    rateSources += IsSet(engines[place].rateSource);
    flowSources += IsSet(engines[place].flowSource);
    fuelSources += IsSet(engines[place].flowSource) || IsSet(tanks[place].levelSource);
  }
  const auto of = [](int sources, tMaybe total) { return sources > 1 ? total : std::nullopt; };
  const tMaybe rate = of(rateSources, TotalRate());
  // clang-format off
  switch (type) {
    case kVesselFuelUsedData:      return of(flowSources, SumOfUsed(engines, &tEngine::used));
    case kVesselTripFuelData:      return of(flowSources, SumOfUsed(engines, &tEngine::tripUsed));
    case kVesselSeasonFuelData:    return of(flowSources, SumOfUsed(engines, &tEngine::seasonUsed));
    case kVesselFuelRateData:      return rate;
    case kVesselWaterEconomyData:  return Economy(speeds.water, rate);
    case kVesselGroundEconomyData: return Economy(speeds.ground, rate);
    case kVesselFuelRemainingData: return of(fuelSources, TotalRemaining());
    default:                       return std::nullopt;
  }
  // clang-format on
}
