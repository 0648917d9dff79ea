#include "n2k/devices/fuel_computer.h"

#include "services/sensors/data_type.h"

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

tMaybe Range(tMaybe economy, tMaybe gallons) {
  return economy && gallons ? tMaybe(*economy * *gallons) : std::nullopt;
}

void Add(tMaybe& sum, tMaybe more) {
  if (more) sum = sum.value_or(0) + *more;
}

}  // namespace

void tFuelComputer::SetLayout(tVesselLayout wanted) {
  if (wanted == layout) return;
  layout = wanted;
  engines = {};
  tanks = {};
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
  const int instance = reading.datainstance;
  const auto engine = PlaceOfInstance(instance, layout.Engines());
  const auto tank = PlaceOfInstance(instance, layout.Tanks());
  if (reading.datatype == kFuelRateData && engine) {
    engines[*engine].rateSource = from.ident.name;
  } else if (reading.datatype == kFuelUsedData && engine) {
    const bool isSecondBest = from.ident.devicetype == kStorageDevice &&
                              devices.HasTypeAndInstance(kFuelFlowDevice, instance);
    if (!isSecondBest) engines[*engine].flowSource = from.ident.name;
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
    speeds.water = Reading(devices, speedSource, DataIdent(kSpeedData, kThroughWater)).value_or(0);
  }
  for (int instance = 0; instance < layout.Engines(); ++instance) {
    tEngine& engine = engines[*PlaceOfInstance(instance, layout.Engines())];
    engine.rate = Reading(devices, engine.rateSource, DataIdent(kFuelRateData, 0, instance));
    engine.used = Reading(devices, engine.flowSource, DataIdent(kFuelUsedData, 0, instance));
    engine.tripUsed = Reading(devices, engine.flowSource, DataIdent(kTripFuelData, 0, instance));
    engine.seasonUsed =
        Reading(devices, engine.flowSource, DataIdent(kSeasonFuelData, 0, instance));
  }
  for (int instance = 0; instance < layout.Tanks(); ++instance) {
    const tBoatPlace place = *PlaceOfInstance(instance, layout.Tanks());
    const double capacity = capacities[place];
    tTank& tank = tanks[place];
    const tMaybe level =
        Reading(devices, tank.levelSource, DataIdent(kLevelData, kFuelFluid, instance));
    tank.remaining.reset();
    if (capacity <= 0) continue;
    if (const tMaybe drawn = DrawnFrom(place)) {
      tank.remaining = capacity - *drawn;
    } else if (level >= 0) {
      tank.remaining = capacity * *level / 100;
    }
  }
}

std::optional<double> tFuelComputer::Sum(tFigure figure) const {
  tMaybe sum;
  for (const tEngine& engine : engines) Add(sum, engine.*figure);
  return sum;
}

/** Each engine has its own tank, or all draw evenly from all. */
std::optional<double> tFuelComputer::DrawnFrom(tBoatPlace tank) const {
  if (layout.Engines() == layout.Tanks()) return engines[tank].used;
  const tMaybe used = Sum(&tEngine::used);
  return used ? tMaybe(*used / layout.Tanks()) : std::nullopt;
}

std::optional<double> tFuelComputer::TotalRemaining() const {
  tMaybe sum;
  for (const tTank& tank : tanks) Add(sum, tank.remaining);
  return sum;
}

std::optional<double> tFuelComputer::Value(const tDataIdent& item) const {
  const auto engine = PlaceOfInstance(item.datainstance, layout.Engines());
  const auto tank = PlaceOfInstance(item.datainstance, layout.Tanks());
  switch (item.datatype) {
    case kWaterEconomyData:
      return engine ? Economy(speeds.water, engines[*engine].rate) : std::nullopt;
    case kGroundEconomyData:
      return engine ? Economy(speeds.ground, engines[*engine].rate) : std::nullopt;
    case kFuelRemainingData:
      return tank ? tanks[*tank].remaining : std::nullopt;
    case kWaterRangeData:
      return Range(Economy(speeds.water, Sum(&tEngine::rate)), TotalRemaining());
    case kGroundRangeData:
      return Range(Economy(speeds.ground, Sum(&tEngine::rate)), TotalRemaining());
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
  const tMaybe rate = of(rateSources, Sum(&tEngine::rate));
  // clang-format off
  switch (type) {
    case kVesselFuelUsedData:      return of(flowSources, Sum(&tEngine::used));
    case kVesselTripFuelData:      return of(flowSources, Sum(&tEngine::tripUsed));
    case kVesselSeasonFuelData:    return of(flowSources, Sum(&tEngine::seasonUsed));
    case kVesselFuelRateData:      return rate;
    case kVesselWaterEconomyData:  return Economy(speeds.water, rate);
    case kVesselGroundEconomyData: return Economy(speeds.ground, rate);
    case kVesselFuelRemainingData: return of(fuelSources, TotalRemaining());
    default:                       return std::nullopt;
  }
  // clang-format on
}
