#include "core/text/translate.h"
#include "dialogs/network/network_dialog.h"
#include "dialogs/network/screens.h"
#include "n2k/devices/bus_data.h"
#include "n2k/devices/device_alarms.h"
#include "n2k/devices/device_names.h"
#include "ui/toolkit/item_list.h"

namespace {

enum { kList, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::ItemList, kList, {9, 30, 337, 346}},
    {tControlKind::Title, kTitle, {}, "Alarm Status"},
};

/** What the devices warn of now, each under its name. */
class tAlarmStatusPage : public tNetworkDialog {
 public:
  explicit tAlarmStatusPage(const tWindowOrder& order) : tNetworkDialog(order, {354, 384}) {}

  void BuildControls() override { CreateControls(kControls); }
  void Open() override {
    List().SetCheckMode(tItemList::tCheckMode::None);
    List().SetItemFont(11);
  }

 private:
  tItemList& List() const { return Control<tItemList>(kList); }

  void Update() override {
    const int selected = List().Selection();
    List().Clear();
    const tN2kDeviceList devices = BusData()->devices;
    for (const tN2kDevice& device : devices) AddAlarmsOf(device);
    if (List().Count() == 0)
      List().AddItem({.text = Tr("No Alarms Present."), .hasCheckMark = false});
    List().SetSelection(std::clamp(selected, 0, List().Count() - 1));
  }

  void AddAlarmsOf(const tN2kDevice& device) {
    std::optional<int> header;
    for (const tDeviceAlarm& alarm : device.alarms) {
      if (alarm.level == 0) continue;
      if (!header) {
        header = List().AddItem(
            {.text = GetDeviceDisplayName(device), .isBranch = true, .hasCheckMark = false});
      }
      List().AddItem({.text = GetDeviceAlarmText(alarm), .parent = header, .hasCheckMark = false});
    }
  }
};

}  // namespace

tRef<tWindow> MakeAlarmStatusPage(const tWindowOrder& order) {
  return MakeRef<tAlarmStatusPage>(order);
}
