#include "core/text/number_text.h"
#include "dialogs/service/factory/ethernet_status.h"
#include "dialogs/service/factory/test_screens.h"
#include "n2k/eth/ip_layer.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum {
  kTitle,
  kController,
  kMacCaption,
  kMac,
  kIpCaption,
  kIp,
  kPorts,
  kRxCaption,
  kTxCaption,
  kReceived,
  kSent,
  kReceiveRate,
  kSendRate,
  kLinkLamp,
  kSpeedLamp,
  kDuplexLamp
};
constexpr tControlTemplate kControls[] = {
    {GroupBox, kController, {12, 32, 456, 187}, "Controller Status"},
    {Label, kIpCaption, {24, 68, 93, 17}, "IP Addr:"},
    {Label, kIp, {120, 68, 209, 17}},
    {Label, kMacCaption, {24, 92, 81, 17}, "MAC:"},
    {Label, kMac, {120, 92, 209, 17}},
    {Label, kRxCaption, {24, 116, 41, 17}, "Rx:"},
    {Label, kReceived, {120, 116, 113, 17}},
    {Label, kReceiveRate, {244, 116, 201, 17}},
    {Label, kTxCaption, {24, 140, 41, 17}, "Tx:"},
    {Label, kSent, {120, 140, 113, 17}},
    {Label, kSendRate, {244, 140, 201, 17}},
    {GroupBox, kLinkLamp, {28, 168, 101, 34}},
    {GroupBox, kSpeedLamp, {136, 168, 101, 34}},
    {GroupBox, kDuplexLamp, {244, 168, 129, 34}},
    {ColumnList, kPorts, {12, 232, 457, 237}, "Open Ports"},
    {Title, kTitle, {}, "Ethernet Diagnostics"},
};

tString Amount(std::int64_t bytes, const tString& per = {}) {
  return FormatByteSize(bytes, " MB", " kB", " bytes") + per;
}

class tEthernetDiagnosticsPage : public tWindow {
 public:
  explicit tEthernetDiagnosticsPage(const tWindowOrder& order) : tWindow(order, tSize{480, 480}) {
    events = {kBlinkEvent};
  }

  void BuildControls() override { CreateControls(kControls); }
  void OnDataChanged() override;
  void OnTimer(int) override { OnDataChanged(); }
  void Draw() override {
    tWindow::Draw();
    DrawEthernetLamps(*this, kLinkLamp);
  }
};

void tEthernetDiagnosticsPage::OnDataChanged() {
  tIpLayer& layer = UnitIpLayer();
  layer.Pump();
  const tIpLayer::tTraffic traffic = layer.MeasureTraffic();
  Control(kIp).SetLabel(IpText(layer.Own().ip));
  Control(kMac).SetLabel(MacText(layer.Own().mac));
  Control(kReceived).SetLabel(Amount(traffic.received));
  Control(kSent).SetLabel(Amount(traffic.sent));
  Control(kReceiveRate).SetLabel(Amount(traffic.receiveRate, "/sec"));
  Control(kSendRate).SetLabel(Amount(traffic.sendRate, "/sec"));

  auto& ports = Control<tColumnList>(kPorts);
  ports.Clear();
  ports.SetEnterable(false);
  const int local = ports.AddColumn({0, 60});
  const int remote = ports.AddColumn({61, 180});
  const int name = ports.AddColumn({181, 450});
  for (const tIpLayer::tSocketInfo& socket : layer.OpenSockets()) {
    ports.AddCell(local, IntText(socket.localPort));
    ports.AddCell(remote, socket.remote == kBroadcastIp ? "Broadcast" : IpText(socket.remote));
    ports.AddCell(name, socket.name);
  }
}

}  // namespace

void AddEthernetDiagnostics() { AddWindow<tEthernetDiagnosticsPage>(kEthernetDiagnosticsDialog); }
