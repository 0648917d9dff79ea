#include "core/text/number_text.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "n2k/data/catalogue.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_manager.h"
#include "n2k/devices/device_names.h"

namespace {

constexpr const char* kCaptions[] = {
    "Device Name:", "Manufacturer:",  "Software Version:", "Model Version:",
    "Address:",     "Serial Number:", "Instance:",         "Device Status:"};
constexpr int kRows = std::size(kCaptions);

/** Who a device is; only to read. The id of a value is its row. */
class tDeviceInfoWindow : public tNetworkDialog {
 public:
  explicit tDeviceInfoWindow(const tWindowOrder& order)
      : tNetworkDialog(order, {436, 250}), ident(order.data.device) {}

  void BuildControls() override {
    std::vector<tControlTemplate> controls{{tControlKind::Title, 0, {}, "Device Information"}};
    for (int row = 0; row < kRows; ++row) {
      const auto y = static_cast<std::int16_t>(30 + 27 * row);
      controls.push_back({tControlKind::Label, kRows + row, {12, y, 181, 19}, kCaptions[row]});
      controls.push_back({tControlKind::Label, row, {198, y, 232, 19}});
    }
    CreateControls(controls);
  }
  void Open() override { N2kOpenDevice(ident.name); }

 private:
  void Update() override {
    const tN2kDevice device = GetDataSource(ident);
    const tDeviceDetails details = BusData()->details;
    const tString values[kRows] = {
        GetDeviceDisplayName(device),  GetManufacturerName(ident.name.Manufacturer()),
        details.softwareVersion,       details.modelVersion,
        IntText(device.ident.address), IntText(ident.name.UniqueNumber()),
        IntText(device.instance),      DeviceStateText(device.state)};
    for (int row = 0; row < kRows; ++row) SetText(row, values[row]);
  }

  const tDeviceIdent ident;
};

}  // namespace

tRef<tWindow> MakeDeviceInfoScreen(const tWindowOrder& order) {
  return MakeRef<tDeviceInfoWindow>(order);
}
