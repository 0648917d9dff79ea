#pragma once

#include <array>
#include <optional>

#include "n2k/devices/device_list.h"
#include "n2k/devices/vessel_layout.h"
#include "userdata/settings/fuel_system.h"

/** Works out fuel remaining, economy and range from what engines, flow sensors and tanks report.
 *  Volumes are US gallons, speeds knots. Telling the sensors of fuel taken on: fuel_commands.h. */
class tFuelComputer {
 public:
  tVesselLayout Layout() const { return layout; }
  /** As the network or the user tells it. With another layout the devices have to find their places
   *  anew. */
  void SetLayout(tVesselLayout wanted);
  /** Without any tank's size nobody has told the layout: then it goes on growing with the engines and
   *  tanks that are heard. */
  void Restore(const tFuelSystem& kept);
  tFuelSystem ToKeep() const;

  /** 0 while nobody has told it. */
  double Capacity(tBoatPlace tank) const { return capacities[tank]; }
  void SetCapacity(tBoatPlace tank, double gallons) { capacities[tank] = gallons; }
  /** Of the tank that a reading of fuel remaining tells about, or of all together. */
  double CapacityFor(const tDataIdent& remaining) const;

  /** A device has reported a fuel rate, fuel used or a fuel level: it takes the place that goes with
   *  the instance. Other readings are none of its business. */
  void NoteSource(const tDataIdent& reading, const tN2kDevice& from, const tN2kDeviceList& devices);
  /** Null while the place has none, or that device has gone. */
  const tN2kDevice* FlowSensor(tBoatPlace engine, const tN2kDeviceList& devices) const;
  const tN2kDevice* LevelSensor(tBoatPlace tank, const tN2kDeviceList& devices) const;
  /** Even while that is silent. */
  bool HasFlowSensor(tBoatPlace engine) const { return hasFlowSensor[engine]; }
  /** As of the last Update. */
  std::optional<double> FuelUsed(tBoatPlace engine) const { return engines[engine].used.last; }

  /** What the engines have used of the tank's fuel. Nothing until all that draw from it have told. */
  std::optional<double> DrawnFrom(tBoatPlace tank) const;
  /** One of a single engine's two tanks. From then on it has so much more than the other. */
  void OnRefuelled(tBoatPlace tank, double gallons);

  /** Whose speed through the water counts; the NAME of any device while the sonar's does. */
  tN2kName speedSource = tN2kName::Any();

  struct tSpeeds {
    std::optional<double> water;
    std::optional<double> ground;
  };
  /** Every second, with the speeds that the unit measures itself. */
  void Update(const tN2kDeviceList& devices, tSpeeds own);
  /** A reading of the fuel category; nothing while it cannot be told. The vessel's totals exist only
   *  where there is more than one thing to add up. */
  std::optional<double> Value(const tDataIdent& item) const;

 private:
  void Arrange(tVesselLayout wanted);
  void GrowLayout(const tDataIdent& reading, const tN2kDevice& from, const tN2kDeviceList& devices);

  /** A sensor that has fallen silent leaves its last figure. */
  struct tFigure {
    std::optional<double> last;
    bool isHeard = false;

    void Take(std::optional<double> now) {
      isHeard = now.has_value();
      if (now) last = now;
    }
    std::optional<double> Now() const { return isHeard ? last : std::nullopt; }
  };
  struct tEngine {
    tN2kName rateSource = tN2kName::Any();
    tN2kName flowSource = tN2kName::Any();
    tFigure rate, used, tripUsed, seasonUsed;
  };
  struct tTank {
    tN2kName levelSource = tN2kName::Any();
    tFigure remaining;
  };

  /** Otherwise all draw evenly from all. */
  bool HasTankForEachEngine() const { return layout.Engines() == layout.Tanks(); }
  /** Each engine, at least once. */
  bool HaveAllTold(tFigure tEngine::*figure) const;
  std::optional<double> TotalRate() const;
  std::optional<double> TotalRemaining() const;
  /** Until the first engine is dry; 0 while none is running. */
  std::optional<double> HoursLeft() const;
  std::optional<double> VesselValue(int type) const;

  tVesselLayout layout;
  bool isLayoutTold = false;
  std::array<double, kBoatPlaces> capacities{};
  std::array<tEngine, kBoatPlaces> engines;
  std::array<tTank, kBoatPlaces> tanks;
  std::array<bool, kBoatPlaces> hasFlowSensor{};  // by engine
  double portAhead = 0;                           // as tFuelSystem has it
  tSpeeds speeds;
};
