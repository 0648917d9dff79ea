#include "core/geo/angle.h"
#include "core/geo/rounding.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/service/factory/memory_test.h"
#include "dialogs/service/factory/test_screens.h"
#include "graphics/graphics.h"
#include "kernel/host/device_model.h"
#include "nav/present.h"
#include "nav/serial/serial_settings.h"
#include "services/audio/audio.h"
#include "sonar/presets.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/column_list.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/slider.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"
#include "userdata/settings/sounds.h"

namespace {

enum tItem {
  kLcd,
  kLcdModule,
  kBacklight,
  kBrightness,
  kPiezo,
  kNote,
  kUart,
  kUartMessages,
  kEthernet,
  kSonar,
  k50kHzItem,
  k200kHzItem,
  kMemoryTest,
  kSatellites
};
constexpr const char* kLabels[] = {"LCD",         "LCD Module", "Backlight",  "Brightness",
                                   "Piezo",       "Play Note",  "Uart",       "Uart Messages",
                                   "Ethernet",    "Sonar",      "Use 50 kHz", "Use 200 kHz",
                                   "Memory Test", "Sat List"};

template <class T>
void Change(const tSettingsRecord<T>& record, const auto& change) {
  T settings = record.Load();
  change(settings);
  record.Save(settings);
}

void SetBrightness(int level) {
  tScreenOptions options = tGraphics::GetScreenOptions();
  options.brightness = static_cast<std::int16_t>(level);
  tGraphics::SetScreenOptions(options);
}

/** "EMI": a switch for each part of the unit, to find the one that disturbs the receiver. */
class tHardwareTestPage : public tWindow {
 public:
  explicit tHardwareTestPage(const tWindowOrder& order) : tWindow(order) {
    events = {kSatellitesEvent};
  }

  void BuildControls() override;
  void Open() override { SetTitle("EMI"); }
  void OnDataChanged() override;
  void OnControlChanged(int id) override;
  void OnTimer(int) override { ListSatellites(); }
  void HandleKey(int code) override;
  void Draw() override;

 private:
  void Check(tItem item, bool on);
  void Switch(tItem item, bool on);
  void ListSatellites();

  /** Off with the display: then only ENT counts, which switches it on again. */
  bool isActive = true;
  bool playsNote = false;
  bool testsMemory = false;
  int litBrightness = 10;
};

void tHardwareTestPage::BuildControls() {
  const tRect& page = Place();
  const int listTop = page.top + page.Height() - 240;
  const int width = page.Width() / 2 - 20;
  tScreenPoint at{page.left + 10, page.top + 30};
  for (int item = kLcd; item < kSatellites; ++item) {
    if (item == k50kHzItem && GetModelSonarOption() != tSonarOption::DualFrequency) continue;
    const int height = item == kBrightness ? 40 : 20;
    if (at.y + height + 10 > listTop) at = {page.left + page.Width() / 2 + 10, page.top + 37};
    const tRect place = tRect::At(at, {width, height});
    item == kBrightness ? AddControl(MakeRef<tSlider>(place), item)
                        : AddControl(MakeRef<tCheckBox>(place), item);
    at.y += height + 5;
  }
  AddControl(MakeRef<tColumnList>(tRect::At({page.left + 10, listTop}, {page.Width() - 20, 230})),
             kSatellites);

  std::vector<std::int16_t> items;
  for (std::int16_t item = kLcd; item <= kSatellites; ++item) {
    if (FindControl(item)) items.push_back(item);
  }
  for (std::size_t i = 0; i < items.size(); ++i) {
    const std::int16_t item = items[i];
    Control(item).SetLabel(Tr(kLabels[item]));
    SetNeighbours(item,
                  {items[i > 0 ? i - 1 : i], items[std::min(i + 1, items.size() - 1)], item, item});
  }
}

void tHardwareTestPage::Check(tItem item, bool on) {
  if (FindControl(item)) Control<tCheckBox>(item).SetChecked(on);
}

void tHardwareTestPage::OnDataChanged() {
  const int brightness = tGraphics::GetScreenOptions().brightness;
  const tSerialPortSettings ports = kSerialPortSettings.Load();
  const bool uses50kHz = LoadOfPreset(kSonarFeatures).shows50kHz;
  Check(kLcd, isActive);
  Check(kLcdModule, isActive);
  Check(kBacklight, isActive && brightness > 0);
  Control<tSlider>(kBrightness).SetValue(brightness);
  Check(kPiezo, kAudioSettings.Load().keySounds);
  Check(kNote, playsNote);
  Check(kUart, ports.port1.nmeaOut || ports.port1GpsIn || ports.port1.nmeaIn);
  Check(kUartMessages, kBeaconSettings.Load().outputSentenceMask != 0);
  Check(kSonar, LoadOfPreset(kSonarRange).sonarOn);
  Check(k50kHzItem, uses50kHz);
  Check(k200kHzItem, !uses50kHz);
  Check(kMemoryTest, testsMemory);
  ListSatellites();
}

void tHardwareTestPage::OnControlChanged(int id) {
  if (id == kSatellites) return;
  id == kBrightness ? SetBrightness(Control<tSlider>(id).GetValue())
                    : Switch(static_cast<tItem>(id), Control<tCheckBox>(id).IsChecked());
  Shell().NotifyDisplaySettingsChanged();
}

void tHardwareTestPage::Switch(tItem item, bool on) {
  switch (item) {
    case kBacklight:
      if (!on) litBrightness = tGraphics::GetScreenOptions().brightness;
      SetBrightness(on ? litBrightness : 0);
      [[fallthrough]];
    case kLcd:
    case kLcdModule:
      isActive = on;
      return;
    case kPiezo:
      return Change(kAudioSettings, [on](auto& audio) { audio.keySounds = on; });
    case kNote:
      playsNote = on;
      return PlayTestTone(on, 2048, tAudioSettings::kFullVolume);
    case kUart:
      return Change(kSerialPortSettings, [on](auto& ports) {
        ports.port1.nmeaOut = ports.port1.nmeaIn = on;
        ports.port1GpsIn = ports.port1GpsIn && on;
      });
    case kUartMessages:
      return Change(kBeaconSettings, [on](auto& out) { out.outputSentenceMask = on ? ~0U : 0; });
    case kSonar:
      return ChangeOfPreset(kSonarRange, [on](auto& range) { range.sonarOn = on; });
    case k50kHzItem:
    case k200kHzItem:
      return ChangeOfPreset(kSonarFeatures,
                            [=](auto& sonar) { sonar.shows50kHz = on == (item == k50kHzItem); });
    case kMemoryTest:
      testsMemory = on;
      return;
    default:
      return;
  }
}

void tHardwareTestPage::ListSatellites() {
  auto& list = Control<tColumnList>(kSatellites);
  const int selected = list.Selection();
  list.Clear();
  int left = 0;
  for (const char* title : {"PRN", "Elevation", "Azimuth", "Tracking", "SNR"}) {
    list.AddColumn({left, left + 119, Tr(title)});
    left += 120;
  }
  const auto addRow = [&](const std::array<tString, 5>& cells) {
    for (int column = 0; column < std::ssize(cells); ++column) list.AddCell(column, cells[column]);
  };
  const auto degrees = [](double radians) {
    return IntText(RoundToInt32(radians * kDegreesPerRadian));
  };

  const tSatelliteStatus status = PresentNow().satellites;
  const auto sky = std::span(status.satellites).first(static_cast<std::size_t>(status.count));
  for (const tGpsChannel& channel : status.channels) {
    if (channel.prn == 0) continue;
    const auto seen = std::ranges::find(sky, channel.prn, &tGpsSatellite::prn);
    const bool isSeen = seen != sky.end();
    addRow({IntText(channel.prn), (isSeen ? degrees(seen->elevation) : "--") + "°",
            (isSeen ? degrees(seen->azimuth) : "---") + "°",
            channel.measured ? Tr("Yes") : Tr("No"), IntText(channel.signal)});
  }
  if (list.Count() == 0) addRow({});
  list.SetSelection(std::clamp(selected, 0, list.Count() - 1));
}

void tHardwareTestPage::HandleKey(int code) {
  const bool isArrow = code >= kUpKey && code <= KeyUp(kRightKey);
  const bool isPages = code == kPagesKey || code == KeyUp(kPagesKey);
  if (isActive || !(isArrow || isPages)) tWindow::HandleKey(code);
}

void tHardwareTestPage::Draw() {
  tWindow::Draw();
  const auto fault = testsMemory ? TestMemory() : std::nullopt;
  if (!fault) return;
  testsMemory = false;
  OnDataChanged();
  ShowError(*this,
            "Error address: " + IntText(static_cast<std::int64_t>(fault->address)) +
                "\nData: " + IntText(fault->read) + "!=" + IntText(fault->expected),
            "Memory Test Failure");
}

}  // namespace

void AddHardwareTestPage() { AddWindow<tHardwareTestPage>(kHardwareTestPage); }
