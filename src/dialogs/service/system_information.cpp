#include "dialogs/service/system_information.h"

#include "core/text/number_text.h"
#include "core/trace.h"
#include "dialogs/service/trade_knowledge.h"
#include "kernel/mailbox.h"
#include "n2k/traffic_log.h"
#include "services/testservice/tests.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/key_sequence.h"
#include "ui/toolkit/list_box.h"
#include "ui/toolkit/number_entry.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;

enum {
  kClock,
  kThreadTimes,
  kBusLog,
  kTitle,
  kResourcesUsed,
  kResourcesPeak,
  kResources,
  kMailboxesUsed,
  kMailboxesPeak,
  kMailboxes,
  kHistory,
  kHeapUsed,
  kHeapPeak,
  kHeap,
  kTrace
};
constexpr tControlTemplate kControls[] = {
    {NumberEntry, kClock, {10, 31, 177, 57}, "CPU Clock (MHz)"},
    {CheckBox, kThreadTimes, {196, 43, 237, 21}, "Debug Thread Times"},
    {CheckBox, kBusLog, {196, 70, 223, 22}, "Debug NMEA 2000"},
    {GroupBox, kMailboxes, {8, 104, 145, 81}, "Mailboxes"},
    {Label, kMailboxesUsed, {24, 128, 113, 25}},
    {Label, kMailboxesPeak, {24, 152, 113, 25}},
    {GroupBox, kResources, {160, 104, 153, 81}, "Resources"},
    {Label, kResourcesUsed, {176, 128, 121, 25}},
    {Label, kResourcesPeak, {176, 152, 121, 25}},
    {GroupBox, kHeap, {320, 104, 185, 81}, "Heap"},
    {Label, kHeapUsed, {336, 128, 161, 25}},
    {Label, kHeapPeak, {336, 152, 161, 25}},
    {GroupBox, kHistory, {8, 200, 193, 265}, "History"},
    {ListBox, kTrace, {208, 196, 297, 269}, "DbgPrintf"},
    {Title, kTitle, {}, "Internal System Information"},
};

class tSystemInfoScreen : public tWindow {
 public:
  explicit tSystemInfoScreen(const tWindowOrder& order) : tWindow(order, tSize{513, 473}) {
    events = {kBlinkEvent};
  }

  void BuildControls() override { CreateControls(kControls); }
  void Open() override;
  void OnControlChanged(int id) override;
  void HandleKey(int code) override;
  void OnExit(bool pressed) override;
  void Draw() override;

 private:
  bool IsUnlocked() const { return Control(kClock).IsEnabled(); }
  void ShowUse(int usedId, int peakId, int used, int peak);
  void DrawHistory();

  tKeySequence unlock{kClockKeys};
};

void tSystemInfoScreen::Open() {
  for (int line = 0; line < kTraceLines; ++line) {
    std::string text = TraceLine(line);
    std::erase(text, '\n');
    Control<tListBox>(kTrace).AddItem(tString::FromMarkupText(text));
  }
  Control(kBusLog).SetVisible(false);
  Control<tCheckBox>(kThreadTimes).SetChecked(gDebugMode);
  auto& clock = Control<tNumberEntry>(kClock);
  clock.SetFormat(0, INT32_MAX);
  clock.SetValue(0);
  clock.SetEnabled(false);
}

/** The clock is none of them: that of a PC can't be set. */
void tSystemInfoScreen::OnControlChanged(int id) {
  if (id == kThreadTimes) gDebugMode = Control<tCheckBox>(id).IsChecked();
  if (id == kBusLog) EnableN2kTrafficLog(Control<tCheckBox>(id).IsChecked());
}

void tSystemInfoScreen::HandleKey(int code) {
  tWindow::HandleKey(code);
  if (code == kEntKey || code == kExitKey) unlock.Restart();
  const bool isZoom = code == KeyUp(kZoomInKey) || code == KeyUp(kZoomOutKey);
  if (!isZoom || IsUnlocked() || !unlock.IsCompletedBy(code - 1)) return;
  Control(kClock).SetEnabled(true);
  Edit(kClock);
  RequestRedraw();
}

void tSystemInfoScreen::OnExit(bool pressed) { IsUnlocked() ? Close() : tWindow::OnExit(pressed); }

void tSystemInfoScreen::ShowUse(int usedId, int peakId, int used, int peak) {
  Control(usedId).SetLabel(IntText(used) + " Used");
  Control(peakId).SetLabel(IntText(peak) + " Peak");
}

void tSystemInfoScreen::Draw() {
  const tMailboxCounts mailboxes = CountMailboxes();
  ShowUse(kMailboxesUsed, kMailboxesPeak, mailboxes.live, mailboxes.peak);
  ShowUse(kResourcesUsed, kResourcesPeak, 0, 0);
  ShowUse(kHeapUsed, kHeapPeak, DeviceHeapBytesInUse(), DeviceHeapPeakBytes());
  tWindow::Draw();
  DrawHistory();
}

/** A line for each second, the newest at the right; the whole height is the whole heap. */
void tSystemInfoScreen::DrawHistory() {
  const tRect frame = Control(kHistory).GetRect();
  const int base = frame.bottom - 2;
  const std::int64_t room = frame.bottom - frame.top - 11;
  const auto samples = Tests().HeapHistory();
  Canvas().SetLogicalColor(kSlotLine, kColourText);
  int x = frame.right - 2;
  for (auto bytes = samples.rbegin(); bytes != samples.rend() && x >= frame.left + 2;
       ++bytes, --x) {
    const std::int64_t height = *bytes * room / kDeviceHeapSize;
    if (height > 0 && height <= room) Canvas().DrawVLine(x, base - static_cast<int>(height), base);
  }
}

}  // namespace

void AddSystemInformation() { AddWindow<tSystemInfoScreen>(kSystemInfoDialog); }
