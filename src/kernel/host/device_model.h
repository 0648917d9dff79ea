#pragma once

#include <span>
#include <string>
#include <string_view>

/** The house a unit is sold under. Each has its own texts, pictures and first settings. */
enum class tBrand : int {
  Velmarix = 0,
  Osprane = 1,
  Nordhavet = 2,
  /** Hiking units: the map opens at a smaller range. */
  Fellgard = 3,
  /** Units for light aircraft: higher speeds, map objects shown from further away. */
  Altavane = 4,
};

/** As it stands on the case. */
const char* BrandName(tBrand brand);

enum class tSonarOption : int { Basic = 0, SingleFrequency = 1, DualFrequency = 2 };

enum class tGpsOption : int {
  /** A receiver module inside the unit, on serial port 0. */
  BuiltIn = 0,
  /** A receiver on the network. */
  Network = 1,
  NetworkOnly = 2,
};

/** What one model of the family has. The defaults are those of a program name that is no model. */
struct tDeviceModel {
  const char* name = "";
  tBrand brand = tBrand::Velmarix;
  bool hasSonar = true;
  tSonarOption sonar = tSonarOption::SingleFrequency;
  /** Its temperature plugs come calibrated: the sonar test leaves that out. */
  bool sonarCalibration = false;
  bool hasGps = true;
  tGpsOption gps = tGpsOption::Network;
  /** Plugs for temperature sensors, 0 to 3. */
  int sensorInputs = 2;
  /** Has a voltage reading of its own. */
  bool sensorItem = true;
  /** Has a drive for map data and lets the user choose among its data sets. */
  bool mapChoice = false;
};

/** The models in the order in which names are tried. */
std::span<const tDeviceModel> DeviceModels();

/** The first model whose name begins the product name, in any letter case; the defaults if none. */
const tDeviceModel& FindDeviceModel(std::string_view productName);

/** The name the program was started under, without folder and extension. It selects the model. */
const std::string& GetProgramBaseName();

/** The model that this program is. It never changes while the program runs. */
const tDeviceModel& TheDeviceModel();

inline tBrand GetProductBrand() { return TheDeviceModel().brand; }
inline bool ModelHasSonar() { return TheDeviceModel().hasSonar; }
inline bool ModelHasGps() { return TheDeviceModel().hasGps; }
inline tSonarOption GetModelSonarOption() { return TheDeviceModel().sonar; }
inline bool GetModelSonarCalibration() { return TheDeviceModel().sonarCalibration; }
inline tGpsOption GetModelGpsOption() { return TheDeviceModel().gps; }
inline int GetModelSensorInputs() { return TheDeviceModel().sensorInputs; }
inline bool GetModelSensorItemOption() { return TheDeviceModel().sensorItem; }
inline bool GetModelMapOption() { return TheDeviceModel().mapChoice; }
