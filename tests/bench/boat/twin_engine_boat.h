#pragma once

#include "bench/boat/bus_boat.h"
#include "nav/gps/position_report.h"

/** A boat under way with two engines and two tanks. Its fuel system is of our make, and obeys the
 *  commands for instances, layout, capacities, fuel taken on, trips and warnings; receiver, sounder
 *  and weather station are of others. Tests change its figures as they like. */
class tTwinEngineBoat : public tBusBoat {
 public:
  /** The starboard one has the address after the port one's. */
  enum tAddress : std::uint8_t {
    kReceiver = 10,
    kPortEngine = 20,
    kPortFlow = 30,
    kPortTank = 40,
    kPaddleWheel = 50,
    kSounder = 51,
    kThermometer = 52,
    kTrimTabs = 53,
    kWeatherStation = 54,
  };

  explicit tTwinEngineBoat(tCanBus& bus);

  struct tSide {
    int rpm = 3200;
    double oilKilopascals = 350;
    double coolantCelsius = 80;
    double litresAnHour = 20;
    double litresUsed = 40;
    double tripLitres = 15;
    int engineAlarms = 0;  // the bits of the first status word
    double tankLitres = 200;
    double levelPercent = 75;
    /** 0 off, 1 watching, 2 given, 3 seen. */
    int emptyWarning = 1;
    int fullWarning = 0;
    int emptyPercent = 10;
    int fullPercent = 95;
  };
  std::array<tSide, 2> sides;
  int layoutCode = 3;
  tPositionReport gps;
  double waterKnots = 18;
  double depthFeet = 42;

 private:
  void AddSide(int side);
  void AddSensors();
  void OnCommand(tBoatDevice& device, tSide& side, const tN2kMessage& message);
  std::vector<tN2kMessage> Sail();

  int reports = 0;
};
