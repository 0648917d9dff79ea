#include "sonar/pages/sonar_page.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "host/device_key.h"
#include "kernel/host/device_model.h"
#include "n2k/data/catalogue.h"
#include "recordings/log_title.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/own_sensors.h"
#include "sonar/logs/sonar_log_recorder.h"
#include "sonar/player/sonar_player.h"
#include "sonar/sonar_manager.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_manager.h"

namespace {

/** ENT does nothing on these pages: nobody comes upon it between two zoom keys. */
constexpr int kServiceKeys[] = {kEntKey, kZoomOutKey, kEntKey, kZoomInKey, kEntKey};
constexpr int kServiceKeysOfChart = 4;

constexpr int kNotListed = 0;
constexpr int kOverlayDataOrder = 209;

struct tMenuRow {
  int item;
  int orderOnChart;
  int orderOnFlasher = orderOnChart;
};
constexpr tMenuRow kMenu[] = {
    {kSensitivityItem, 200},
    {kAutoSensitivityItem, 201},
    {kColorlineItem, 202},
    {kDepthRangeItem, 203},
    {kAutoRangeItem, 204},
    {kChartLimitsItem, 205},
    {kStopChartItem, 206},
    {kChartSpeedItem, 207},
    {kDepthCursorItem, 208, kNotListed},
    {kSonarFeaturesItem, 211, 212},
    {kPingSpeedItem, 213, 215},
    {kSonarLogItem, 214, 216},
};

tString KeelText(const tDepthScale& scale) {
  if (scale.keel == 0) return {};
  return tString(scale.keel > 0 ? " (K+" : " (K") + DecimalText(scale.keel * scale.factor, 1) + ")";
}

}  // namespace

tSonarPage::tSonarPage(const tWindowOrder& order, const tKind& kind)
    : tWindow(order),
      kind(kind),
      serviceKeys(std::span(kServiceKeys)
                      .first(kind.isChart ? kServiceKeysOfChart : std::size(kServiceKeys))) {
  events = {kSonarColumnEvent, kBlinkEvent, kBusDataEvent, kSonarSettingsEvent};
}

void tSonarPage::HandleKey(int code) {
  const bool isRelease = code > kUpKey && code <= kLastKey && code % 2 == 0;
  if (isRelease && serviceKeys.IsCompletedBy(code - 1)) OnServiceKeys();
  tWindow::HandleKey(code);
}

void tSonarPage::ReadSonar() {
  {
    const tSonarSight sonar = Sonar().Look(selected);
    range = sonar.settings.range;
    selected = SelectedFrequency(sonar.settings.features);
  }
  scale = tDepthScale::Of(range);
  const tDataValue feet = GetDataValue(tDeviceDataIdent(DataIdent(kDepthData)));
  depth = {static_cast<float>(feet.value * scale.factor), feet.IsValid()};
}

void tSonarPage::OnDataChanged() {
  Sonar().SetAlternate(kind.showsBothFrequencies);
  boxes.Reload();
  ShowTitle();
}

void tSonarPage::OnTimer(int event) {
  if (event == kBlinkEvent || event == kSonarSettingsEvent) ShowTitle();
}

void tSonarPage::ShowTitle() {
  log = kSonarLogSettings.Load();
  simulator = kSonarSimulator.Load();
  ReadSonar();
  if (!range.sonarOn) return SetTitle(Tr(kind.stoppedTitle));
  SetTitle(Tr(kind.title) + KeelText(scale) +
           LogNote(simulator, log.on, log.file, SonarLogRecorder()));
}

int tSonarPage::StatusIcon() const {
  if (!log.on && !simulator.on) return tIconSet::kNoIcon;
  const int icon = !simulator.on                      ? kRecordingIcon
                   : SonarPlayer().IsPlayingForward() ? kPlayingIcon
                                                      : kRewindingIcon;
  return BlinkPhase() ? icon : icon + 1;
}

void tSonarPage::BuildPageMenu() {
  boxes.AddToPageMenu(kOverlayDataOrder);
  for (const tMenuRow& row : kMenu) {
    if (row.item == kChartLimitsItem && kind.isChart && GetProductBrand() != tBrand::Velmarix) {
      continue;
    }
    const int order = kind.isChart ? row.orderOnChart : row.orderOnFlasher;
    if (order != kNotListed) Shell().AddPageMenuItem({kMenuItemWindow, row.item}, order);
  }
}

void tSonarPage::Draw() {
  ReadSonar();
  SetTitleIcon(StatusIcon());
  Paint();
  Canvas().PushState();
  DrawPanels();
  Canvas().PopState();
}

tRect tSonarPage::WholePanel() const {
  tRect panel = Place().Shrunk(3);
  panel.top = Place().top + 25;
  return panel;
}

tRect tSonarPage::LeftPanel() const {
  tRect panel = WholePanel();
  panel.right = RightPanel().left - 2;
  return panel;
}

tRect tSonarPage::RightPanel() const {
  tRect panel = WholePanel();
  panel.left = Place().left + Place().Width() / 2;
  return panel;
}

void tSonarPage::DrawSeparator() {
  const tRect right = RightPanel();
  Canvas().SetClipRect(Place());
  Canvas().SetLogicalColor(kSlotLine, kColourSeparator);
  Canvas().DrawVLine(right.left - 1, right.top, right.bottom);
}

void tSonarPage::DrawBoxesOf(tFrequency frequency, const tRect& panel) {
  boxes.DrawSome(panel, [frequency](const tDataIdent& data) {
    return (data.datatype == kDepthData) == (frequency == k200kHz);
  });
}

bool tSonarPage::IsBeingResized() const {
  return tWindowManager::IsResizing() && Shell().IsSplitPage(*this);
}

void tSonarPage::RepeatKeys(int upAndDown, int leftAndRight) {
  using enum tDeviceKey;
  constexpr int kZoomMs = 200;
  const std::pair<tDeviceKey, int> keys[] = {{Up, upAndDown},      {Down, upAndDown},
                                             {Left, leftAndRight}, {Right, leftAndRight},
                                             {ZoomIn, kZoomMs},    {ZoomOut, kZoomMs}};
  for (const auto& [key, ms] : keys) Shell().SetKeyRepeat(*this, static_cast<int>(key), ms);
}

tString tSonarPage::FrequencyLabel(tFrequency frequency) {
  if (GetModelSonarOption() != tSonarOption::DualFrequency) return {};
  return frequency == k50kHz ? Tr("50 kHz") : Tr("200 kHz");
}

bool tSonarPage::BlinkPhase() { return EventGenerator().listeners.BlinkPhase(); }
