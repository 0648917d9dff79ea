#include "n2k/devices/products.h"

#include "n2k/can/pgn.h"
#include "n2k/data/data_names.h"

namespace {

constexpr const char* kTemperatureModel = "VT-200 ";

/** The first sensors that were sold have the bytes of their model number the other way round. */
constexpr tProduct kProducts[] = {
    {0x0110, 3010, kGpsDevice, "VG-100 GPS Module"},
    {0x0111, 3011, kGpsDevice, "VG-200 GPS Module"},
    {601, 3020, kGaugeDevice, "VD-20 Gauge"},
    {602, 3021, kGaugeDevice, "VD-40 Gauge"},
    {kUnitProductCode, kUnitProductCode, kGaugeDevice, "Head Unit"},
    {0x0130, 3030, kEngineDevice, "VE-100 Engine Interface"},
    {0x3001, 3030, kEngineDevice, "VE-100 Engine Interface"},
    {0x0140, 3040, kTrimTabDevice, "VB-100 Trim Tabs"},
    {0x4001, 3040, kTrimTabDevice, "VB-100 Trim Tabs"},
    {0x0150, 3050, kFuelFlowDevice, "VF-100 Fuel Flow"},
    {0x5001, 3050, kFuelFlowDevice, "VF-100 Fuel Flow"},
    {0x0160, 3060, kFluidLevelDevice, "VL-100 Fluid Level"},
    {0x6001, 3060, kFluidLevelDevice, "VL-100 Fluid Level"},
    {0x0170, 3070, kTemperatureDevice, "VT-200 Temp"},
    {0x7001, 3070, kTemperatureDevice, "VT-200 Temp"},
    {0x0180, 3080, kSpeedDevice, "VS-100 Speed"},
    {0x8001, 3080, kSpeedDevice, "VS-100 Speed"},
    {0x0190, 3090, kStorageDevice, "VM-100 Storage"},
    {0x01A0, 3100, kPressureDevice, "VP-100 Pressure"},
};

const tProduct* Find(std::uint16_t tProduct::*column, int value) {
  const auto product = std::ranges::find(kProducts, value, column);
  return product == std::end(kProducts) ? nullptr : product;
}

}  // namespace

std::span<const tProduct> Products() { return kProducts; }
const tProduct* FindProductByCode(int productCode) {
  return Find(&tProduct::productCode, productCode);
}
const tProduct* FindProductByModel(int modelNumber) {
  return Find(&tProduct::modelNumber, modelNumber);
}

tString TemperatureSensorName(const tString& name, int instance) {
  tString built = name.FindString(kTemperatureModel) == 0 ? kTemperatureModel : "";
  if (const char* place = TemperaturePlaceName(instance)) built += tString(place) + " ";
  return built + "Temp";
}
