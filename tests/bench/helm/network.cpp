#include <fstream>
#include <map>
#include <optional>
#include <variant>

#include "bench/boat/twin_engine_boat.h"
#include "bench/helm/ports.h"
#include "bench/task_bench.h"
#include "core/geo/position_format.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "n2k/data/value_text.h"
#include "n2k/devices/bus_data.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"

namespace {

std::optional<tTwinEngineBoat> boat;

void UseBoat(const tWords& words) {
  if (words[0] != "on" && words[0] != "off") throw tScriptError("on or off?");
  boat.reset();
  if (words[0] == "on") boat.emplace(UnitsCanBus());
}

/** "depth 9", "port.oil 90", "stbd.alarms 2"; a device by its address: "51 off". */
void ChangeBoat(const tWords& words) {
  using tSide = tTwinEngineBoat::tSide;
  static const std::map<std::string, std::variant<int tSide::*, double tSide::*>> kFigures{
      {"rpm", &tSide::rpm},
      {"oil", &tSide::oilKilopascals},
      {"coolant", &tSide::coolantCelsius},
      {"alarms", &tSide::engineAlarms},
      {"rate", &tSide::litresAnHour},
      {"used", &tSide::litresUsed},
      {"level", &tSide::levelPercent},
      {"empty", &tSide::emptyWarning}};
  if (!boat) throw tScriptError("there is no boat");
  const std::string& what = words[0];
  if (words[1] == "on" || words[1] == "off") {
    boat->At(static_cast<std::uint8_t>(Number(what))).isOn = words[1] == "on";
  } else if (what == "depth") {
    boat->depthFeet = Number(words[1]);
  } else if (const auto found = kFigures.find(what.substr(std::min(what.size(), 5UL)));
             found != kFigures.end()) {
    tSide& side = boat->sides[what.starts_with("stbd")];
    std::visit([&](auto figure) { side.*figure = Number(words[1]); }, found->second);
  } else {
    throw tScriptError("no such figure: " + what);
  }
}

void WriteValue(std::ostream& out, const tDeviceDataIdent& item) {
  const tDataValue value = GetDataValue(item);
  const tFormattedValue text =
      item.data.datatype == kLatitudeData
          ? FormatPositionValue(item.device, tPositionFormat(kPositionSettings.Load())).text
          : FormatDataValue(item);
  const bool isOfNetwork = item.device.deviceclass == tDeviceClass::N2kDevice;
  out << (isOfNetwork ? std::to_string(item.device.address) : "-") << '\t'
      << GetDataDisplayName(value) << '\t' << int{item.data.datainstance} << '\t';
  value.IsValid() ? out << value.value : out << '-';
  out << '\t' << text.value << (text.unit.IsEmpty() ? "" : " ") << text.unit << '\n';
}

void SaveValues(const tWords& words) {
  std::ofstream file(words[0]);
  file.precision(12);
  bench::Run([&] {
    for (const tDeviceDataIdent& item : EnumerateDataItems()) WriteValue(file, item);
  });
  if (!file.flush()) throw tScriptError("cannot write " + words[0]);
}

void OpenAboutDevice(const tWords& words) {
  const int address = Number(words[0]);
  const tWindowKey key{static_cast<tWindowKind>(Number(words[1])), Number(words[2])};
  const int type = words.size() > 3 ? Number(words[3]) : kNoData;
  bench::Run([&] {
    tDeviceIdent ident;
    if (const auto bus = BusData(); const tN2kDevice* device = bus->DeviceAt(address)) {
      ident = device->ident;
    }
    tGroupManagerProxy().OpenWindowWithData(key, {ident, DataIdent(type)});
  });
  bench::Wait(100);
}

const tCommands kCommands{
    {"about", "ADDRESS KIND ID [TYPE]", "opens a window about a device of the bus, or its reading",
     OpenAboutDevice},
    {"aboard", "WHAT VALUE",
     "a change there: depth FEET, port.oil KPA, stbd.alarms BITS, ADDRESS off", ChangeBoat},
    {"boat", "on|off", "a boat with two engines, tanks and other sensors on the CAN bus", UseBoat},
    {"values", "FILE", "every reading: address, name, instance, value in base units, text",
     SaveValues},
};

}  // namespace
