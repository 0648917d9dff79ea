#include "core/text/number_text.h"
#include "dialogs/nav/map_dialogs.h"
#include "dialogs/setup/ports/port_dialogs.h"
#include "dialogs/setup/settings_dialog.h"
#include "nav/serial/serial_settings.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/drop_down_list.h"
#include "ui/toolkit/window_factory.h"

namespace {

using enum tControlKind;

/** The controls of a port, counted from its first. */
enum { kBaud, kOutput, kInput, kRadar, kControlsOfPort };
constexpr int kPort1 = 0, kPort2 = kControlsOfPort;
enum { kSentences = 2 * kControlsOfPort, kBox1, kBox2, kTitle };

constexpr const char* kBaudHelp =
    "Sets the speed at which data is sent over this communications port.";
constexpr const char* kOutputHelp = "Output data in the NMEA 0183 v2.0 standard format.";
constexpr const char* kInputHelp = "Accept input data in the NMEA 0183 v2.0 standard format.";

// clang-format off
constexpr tControlTemplate kControls[] = {
    {GroupBox, kBox1, {16, 32, 273, 261}, "Communications Port 1"},
    {DropDownList, kPort1 + kBaud, {32, 64, 241, 57}, "Baud Rate", kBaudHelp},
    {CheckBox, kPort1 + kOutput, {32, 136, 241, 33}, "NMEA 0183 Output", kOutputHelp},
    {CheckBox, kPort1 + kInput, {32, 176, 241, 33}, "NMEA 0183 Input", kInputHelp},
    {CheckBox, kPort1 + kRadar, {32, 216, 241, 33}, "Radar"},
    {GroupBox, kBox2, {304, 32, 281, 261}, "Communications Port 2"},
    {DropDownList, kPort2 + kBaud, {320, 64, 241, 57}, "Baud Rate", kBaudHelp},
    {CheckBox, kPort2 + kOutput, {320, 136, 241, 33}, "NMEA 0183 Output", kOutputHelp},
    {CheckBox, kPort2 + kInput, {320, 176, 241, 33}, "NMEA 0183 Input", kInputHelp},
    {CheckBox, kPort2 + kRadar, {320, 216, 241, 33}, "Radar"},
    {PushButton, kSentences, {304, 308, 281, 33}, "Configure NMEA",
     "Set the NMEA 0183 messages which are output when NMEA Output is enabled."},
    {Title, kTitle, {}, "Communication Ports"},
};
// clang-format on

constexpr int kOfferedSpeeds = 10;

class tCommPortsScreen : public tSettingsDialog {
 public:
  explicit tCommPortsScreen(const tWindowOrder& order)
      : tSettingsDialog(order, {601, 357}, kSerialPortSettings.number) {}

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    for (const int port : {kPort1, kPort2}) {
      for (int i = 0; i < kOfferedSpeeds; ++i) Baud(port).AddItem(IntText(kBaudTable[i]));
    }
    ShowPorts(kSerialPortSettings.Load());
  }

  void OnControlChanged(int id) override {
    if (Control(id).IsEditing()) return;
    tSerialPortSettings ports = kSerialPortSettings.Load();
    const bool isFirst = id < kPort2;
    tSerialPortUse& changed = isFirst ? ports.port1 : ports.port2;
    tSerialPortUse& other = isFirst ? ports.port2 : ports.port1;
    if (id == kPort1 + kRadar || id == kPort2 + kRadar) {
      ports.SetRadar(isFirst ? &tSerialPortSettings::port1 : &tSerialPortSettings::port2,
                     Box(id).IsChecked());
    } else {
      Take(isFirst ? kPort1 : kPort2, changed);
    }
    if (changed.nmeaIn) other.nmeaIn = false;  // the unit listens to one port
    other.xmRadio = false;
    kSerialPortSettings.Save(ports);
    ShowPorts(ports);
  }

  void OnControlActivated(int id) override {
    if (id == kSentences) OpenDialog(*this, kNmeaOutputDialog, {});
  }

 private:
  tDropDownList& Baud(int port) const { return Control<tDropDownList>(port + kBaud); }
  tCheckBox& Box(int id) const { return Control<tCheckBox>(id); }

  void Take(int port, tSerialPortUse& use) const {
    use.xmRadio = false;
    use.nmeaOut = Box(port + kOutput).IsChecked();
    use.nmeaIn = Box(port + kInput).IsChecked();
    if (Baud(port).GetSelection() >= 0) use.baudIndex = Baud(port).GetSelection();
  }

  void ShowPorts(const tSerialPortSettings& ports) {
    ShowPort(kPort1, ports.port1, ports.port2);
    ShowPort(kPort2, ports.port2, ports.port1);
  }

  /** A radar has its port to itself, and there is one radar. */
  void ShowPort(int port, const tSerialPortUse& use, const tSerialPortUse& other) {
    Baud(port).SetSelection(use.baudIndex);
    Box(port + kOutput).SetChecked(use.nmeaOut);
    Box(port + kInput).SetChecked(use.nmeaIn);
    Box(port + kRadar).SetChecked(use.radar);
    for (const int id : {kBaud, kOutput, kInput}) Control(port + id).SetEnabled(!use.radar);
    Box(port + kRadar).SetEnabled(use.radar || !other.radar);

    // Of a port with the radar only one box is left: the arrows lead to it from every row.
    const int across = kPort2 - port;
    for (int id = 0; id < kControlsOfPort; ++id) {
      const int row = other.radar ? kRadar : use.radar ? kInput : id;
      tNeighbours neighbours;
      (port == kPort1 ? neighbours.right : neighbours.left) =
          static_cast<std::int16_t>(across + row);
      SetNeighbours(port + id, neighbours);
    }
  }
};

}  // namespace

void AddCommPortsScreen() { AddWindow<tCommPortsScreen>(kCommPortsDialog); }
