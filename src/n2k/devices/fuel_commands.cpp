#include "n2k/devices/fuel_commands.h"

#include "core/geo/rounding.h"
#include "n2k/can/maker_messages.h"
#include "n2k/can/wire_units.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"

namespace {

/** Flow sensors and engine interfaces have different numbers for the same thing, and the unit does not
 *  tell them apart: each takes its own message. */
struct tCommands {
  int ofFlowSensor;
  int ofEngineInterface;
};
constexpr tCommands kResetTrip = {14, 8};
constexpr tCommands kResetSeason = {15, 9};
constexpr tCommands kResetCalibration = {16, 10};

tCommands CommandsFor(tRefuelling how) {
  using enum tRefuelling;
  return {static_cast<int>(how), how == FilledUpToCalibrate ? 7 : how == FilledUp ? 6 : 5};
}

bool Tell(const tBusData& bus, tBoatPlace engine, tCommands commands, int fuel = kSame16) {
  const tN2kDevice* sensor = bus.fuel.FlowSensor(engine, bus.devices);
  const auto instance = InstanceOfPlace(engine, bus.fuel.Layout().Engines());
  if (!sensor || !instance || sensor->state == tDeviceState::NotResponding) return false;
  const int address = sensor->ident.address;
  const tFuelFlowCommand toFlowSensor{.to = {commands.ofFlowSensor, address, *instance},
                                      .fuel = fuel};
  const tEngineCommand toInterface{.to = {commands.ofEngineInterface, address, *instance},
                                   .fuel = fuel};
  return N2kSend(toFlowSensor.Message()) && N2kSend(toInterface.Message());
}

/** What the user has told outlasts a power cut at once. */
void KeepFuelSystem(const tFuelComputer& fuel) {
  kFuelSystem.Save(fuel.ToKeep());
  kFuelSystem.Commit();
}

/** The engine's one count is that of both tanks: it takes off what this one has got. */
bool RefuelOneOfTwo(tBusData& bus, tBoatPlace tank, double gallons, tRefuelling how) {
  const auto lacks = bus.fuel.DrawnFrom(tank);
  if (!lacks) return false;
  if (how == tRefuelling::FilledUp) gallons = *lacks;
  const tRefuelling added = tank == kPortPlace ? tRefuelling::Added : tRefuelling::AddedToo;
  if (!Tell(bus, kCentrePlace, CommandsFor(added), VolumeField(gallons))) return false;
  bus.fuel.OnRefuelled(tank, gallons);
  KeepFuelSystem(bus.fuel);
  return true;
}

}  // namespace

bool N2kSendFuelCalibration(tBoatPlace place, double gallons, tRefuelling how) {
  const auto bus = BusData();
  const tFuelComputer& fuel = bus->fuel;
  const int engineCount = fuel.Layout().Engines(), tankCount = fuel.Layout().Tanks();
  if (how == tRefuelling::FilledUpToCalibrate || engineCount == tankCount) {
    return Tell(*bus, place, CommandsFor(how), VolumeField(gallons));
  }
  if (tankCount > engineCount) return RefuelOneOfTwo(*bus, place, gallons, how);
  std::vector<tBoatPlace> engines;
  double allUsed = 0;
  for (const tBoatPlace engine : {kPortPlace, kCentrePlace, kStarboardPlace}) {
    const tN2kDevice* sensor = fuel.FlowSensor(engine, bus->devices);
    if (sensor && sensor->state != tDeviceState::NotResponding) {
      engines.push_back(engine);
    } else if (fuel.HasFlowSensor(engine)) {
      return false;  // its part would be lost, or count twice for the others at the next attempt
    }
    allUsed += fuel.FuelUsed(engine).value_or(0);
  }
  bool isSent = !engines.empty();
  for (const tBoatPlace engine : engines) {
    const double share = allUsed > 0 ? fuel.FuelUsed(engine).value_or(0) / allUsed
                                     : 1 / static_cast<double>(engines.size());
    isSent &= Tell(*bus, engine, CommandsFor(how), VolumeField(gallons * share));
  }
  return isSent;
}

bool N2kResetFuelUsed(tBoatPlace engine, bool seasonal) {
  return Tell(*BusData(), engine, seasonal ? kResetSeason : kResetTrip);
}

bool N2kResetFuelTotal(tBoatPlace engine) { return Tell(*BusData(), engine, kResetCalibration); }

void N2kSetTankCapacity(tBoatPlace tank, double gallons, bool tellSensor) {
  const auto bus = BusData();
  bus->fuel.SetCapacity(tank, gallons);
  const tN2kDevice* sensor = bus->fuel.LevelSensor(tank, bus->devices);
  const auto instance = InstanceOfPlace(tank, bus->fuel.Layout().Tanks());
  if (tellSensor && sensor && instance) {
    const auto capacity = static_cast<std::uint32_t>(RoundToInt64(gallons / wire::kVolumeStep));
    N2kSend(
        tTankCommand{.to = {kAdjustCommand, sensor->ident.address, *instance}, .capacity = capacity}
            .Message());
  }
  N2kSendVesselLayout();
}

bool N2kSendVesselLayout() {
  const auto bus = BusData();
  const tVesselLayout layout = bus->fuel.Layout();
  std::array<double, kBoatPlaces> capacities{};
  for (int tank = 0; tank < layout.Tanks(); ++tank) {
    capacities[static_cast<std::size_t>(tank)] =
        bus->fuel.Capacity(*PlaceOfInstance(tank, layout.Tanks()));
  }
  KeepFuelSystem(bus->fuel);
  return N2kSend(VesselLayoutMessage(layout.code, capacities));
}

void RestoreFuelSystem(tFuelComputer& fuel) { fuel.Restore(kFuelSystem.Load()); }
