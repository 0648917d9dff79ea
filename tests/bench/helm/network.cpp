#include <fstream>
#include <optional>

#include "bench/boat/twin_engine_boat.h"
#include "bench/helm/ports.h"
#include "bench/task_bench.h"
#include "core/geo/position_format.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "n2k/data/value_text.h"

namespace {

std::optional<tTwinEngineBoat> boat;

void UseBoat(const tWords& words) {
  if (words[0] != "on" && words[0] != "off") throw tScriptError("on or off?");
  boat.reset();
  if (words[0] == "on") boat.emplace(UnitsCanBus());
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

const tCommands kCommands{
    {"boat", "on|off", "a boat with two engines, tanks and other sensors on the CAN bus", UseBoat},
    {"values", "FILE", "every reading: address, name, instance, value in base units, text",
     SaveValues},
};

}  // namespace
