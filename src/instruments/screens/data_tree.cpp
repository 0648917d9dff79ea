#include "instruments/screens/data_tree.h"

#include "core/text/translate.h"
#include "kernel/host/device_model.h"
#include "n2k/data/catalogue.h"
#include "n2k/data/data_names.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_names.h"

namespace {

using enum tDataCategory;

struct tHeading {
  tDataCategory category, parent;
  const char* name;
};

constexpr tHeading kHeadings[] = {
    {Gps, Gps, "GPS Data"},
    {Navigation, Navigation, "Navigation"},
    {Route, Navigation, "Route Data"},
    {Trip, Trip, "Trip Calculator"},
    {Clock, Clock, "Time"},
    {Sonar, Sonar, "Sonar Data"},
    {Temperature, Sonar, "Temperature"},
    {Internal, Internal, "Sensor Data"},
    {Network, Network, "NMEA 2000"},
    {Fuel, Fuel, "Fuel Management"},
    {Radar, Radar, "Radar Data"},
};

/** Not so the unit's own sensors, nor the compass on a serial port. */
bool IsOfBusDevice(const tDeviceDataIdent& item) {
  return item.device.deviceclass == tDeviceClass::N2kDevice && item.device.name != tN2kName();
}

class tTreeBuilder {
 public:
  explicit tTreeBuilder(const tDataChoice& choice) {
    for (const tDeviceDataIdent& item : EnumerateDataItems()) {
      if (!IsDataTypeOffered(item, choice)) continue;
      const tString name = GetDataDisplayName(GetDataValue(item));
      readings.push_back({name, GetDataCategory(item), item});
    }
    const tN2kDeviceList onBus = BusData()->devices;
    for (const tN2kDevice& device : onBus) {
      devices.push_back({GetDeviceDisplayName(device), Network, {device.ident, {}}});
    }
  }

  std::vector<tDataRow> Build() {
    for (const tHeading& heading : kHeadings) {
      const bool applies = heading.parent != Sonar || ModelHasSonar();
      if (heading.parent == heading.category && applies) AddHeading(heading, std::nullopt);
    }
    return std::move(rows);
  }

 private:
  void AddHeading(const tHeading& heading, std::optional<int> parent) {
    const int row = Add({Tr(heading.name), heading.category}, parent);
    for (const tHeading& below : kHeadings) {
      if (below.parent == heading.category && &below != &heading) AddHeading(below, row);
    }
    for (tDataRow device : devices) {
      device.category = heading.category;
      AddDevice(device, row);
    }
    for (const tDataRow& reading : readings) {
      if (reading.category == heading.category && !IsOfBusDevice(reading.source)) Add(reading, row);
    }
    DropIfEmpty(row);
  }

  void AddDevice(const tDataRow& device, int parent) {
    const int row = Add(device, parent);
    for (const tDataRow& reading : readings) {
      const bool isIts = IsOfBusDevice(reading.source) &&
                         reading.source.device.name.IsSameDevice(device.source.device.name);
      if (isIts && reading.category == device.category) Add(reading, row);
    }
    DropIfEmpty(row);
  }

  int Add(const tDataRow& row, std::optional<int> parent) {
    rows.push_back(row);
    rows.back().parent = parent;
    return static_cast<int>(rows.size()) - 1;
  }

  void DropIfEmpty(int branch) {
    if (branch + 1 == std::ssize(rows)) rows.pop_back();
  }

  std::vector<tDataRow> readings, devices, rows;
};

}  // namespace

bool tDataRow::IsSame(const tDataRow& other) const {
  return category == other.category && source.Matches(other.source);
}

std::vector<tDataRow> ListDataTree(const tDataChoice& choice) {
  return tTreeBuilder(choice).Build();
}
