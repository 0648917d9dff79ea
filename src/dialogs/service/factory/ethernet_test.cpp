#include "core/geo/random.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/service/factory/ethernet_status.h"
#include "dialogs/service/factory/test_screen.h"
#include "dialogs/service/factory/test_screens.h"
#include "host/clock.h"
#include "n2k/eth/bootp.h"
#include "n2k/eth/ip_layer.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_calculation.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum { kTest, kStatus, kDelay, kMac, kIp, kTitle, kLinkLamp, kSpeedLamp, kDuplexLamp };
constexpr tControlTemplate kControls[] = {
    {PushButton, kTest, {20, 52, 201, 45}, "Test"},
    {NameEntry, kStatus, {20, 124, 689, 61}, "Test Status"},
    {NameEntry, kDelay, {20, 208, 201, 61}, "Ping Delay"},
    {NameEntry, kMac, {20, 296, 201, 61}, "My MAC Address"},
    {NameEntry, kIp, {20, 380, 201, 61}, "My IP Address"},
    {GroupBox, kLinkLamp, {244, 52, 101, 34}},
    {GroupBox, kSpeedLamp, {352, 52, 101, 34}},
    {GroupBox, kDuplexLamp, {460, 52, 129, 34}},
    {Title, kTitle, {}, "Ethernet Card Test"},
};

constexpr const char* kBenchHost = "192.168.0.100";
constexpr int kAttempts = 3;
constexpr int kEchoMs = 3000;

/** The two that a dead line might give back are left out. */
std::uint32_t NewPingValue() {
  const std::int32_t value = NextRandom();
  return value == 0 || value == -1 ? 2989 : static_cast<std::uint32_t>(value);
}

/** Pings the bench's PC. Asking for its address takes seconds, so that is done in the background,
 *  and nobody else touches the IP layer meanwhile. */
class tEthernetCardTestScreen : public tTestScreen {
 public:
  explicit tEthernetCardTestScreen(const tWindowOrder& order) : tTestScreen(order) {
    events = {kFrameEvent};
  }

  void BuildControls() override { CreateReadouts(kControls); }
  void Open() override {
    for (const int id : {kStatus, kDelay}) SetField(id, Tr("Test not started"));
    tWindowCalculation::Join(tRef<tWindow>(this));
  }
  void HandleKey(int code) override;
  bool Calculate() override;
  void OnTimer(int) override;
  void Draw() override {
    tTestScreen::Draw();
    DrawEthernetLamps(*this, kLinkLamp);
  }

 private:
  void Ping(const tEthHost& host);

  std::atomic<int> attemptsLeft = 0;
  std::optional<std::uint32_t> awaited;
  std::int64_t pingMs = 0;
};

void tEthernetCardTestScreen::HandleKey(int code) {
  const bool isStartKey =
      (code >= kUpKey && code <= KeyUp(kEntKey)) || code == kMenuKey || code == KeyUp(kMenuKey);
  if (!isStartKey) return tTestScreen::HandleKey(code);
  if (code % 2 != 0 || attemptsLeft > 0) return;
  attemptsLeft = kAttempts;
  awaited.reset();
  SetField(kStatus, Tr("Testing..."));
  SetField(kDelay, Tr("Wait..."));
  tWindowCalculation::Wake();
  RequestFullRedraw();
}

bool tEthernetCardTestScreen::Calculate() {
  if (attemptsLeft == 0) return false;
  tIpLayer& layer = UnitIpLayer();
  // Nobody can answer a unit without an address.
  if (EthIsOpen() && layer.Own().ip == kNoIp) FindOwnAddress(layer);
  const tIpAddress ip = EthParseIp(kBenchHost);
  const auto mac = layer.Resolve(ip);

  std::lock_guard guard(Mutex());
  if (mac) {
    attemptsLeft = 0;
    Ping({*mac, ip});
  } else if (--attemptsLeft == 0) {
    SetField(kStatus, Tr("Unable to resolve host"));
    SetField(kDelay, {});
  }
  return attemptsLeft > 0;
}

void tEthernetCardTestScreen::Ping(const tEthHost& host) {
  awaited = NewPingValue();
  pingMs = host::TheClock().Milliseconds();
  if (UnitIpLayer().Ping(host, *awaited)) return;
  awaited.reset();
  SetField(kStatus, "Can't find " + tString(kBenchHost));
  SetField(kDelay, {});
}

void tEthernetCardTestScreen::OnTimer(int) {
  if (attemptsLeft > 0) return;
  tIpLayer& layer = UnitIpLayer();
  layer.Pump();
  SetField(kIp, IpText(layer.Own().ip));
  SetField(kMac, MacText(layer.Own().mac));
  const auto echo = layer.TakeEcho();
  if (!echo && awaited && host::TheClock().Milliseconds() - pingMs > kEchoMs) {
    awaited.reset();
    SetField(kDelay, {});
    return SetVerdict(kStatus, false);
  }
  if (!echo) return;
  SetField(kDelay, IntText(echo->roundTripMs));
  const auto sent = std::exchange(awaited, std::nullopt);
  if (sent == echo->value) return SetVerdict(kStatus, true);
  SetField(kStatus, IntText(echo->value) + (sent ? "!=" + IntText(*sent) : " while not testing!"));
}

}  // namespace

void AddEthernetTest() { AddWindow<tEthernetCardTestScreen>(kEthernetTestDialog); }
