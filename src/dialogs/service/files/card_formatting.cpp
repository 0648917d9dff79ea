#include "dialogs/service/files/card_formatting.h"

#include <utility>

#include "core/settings_record.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/shell.h"

namespace {

struct tCardCounter {
  std::int32_t next = 1;

  void Fields(auto& record) { record.Int32(next); }
  void Mend() {
    if (next < 0 || next == INT32_MAX) next = 1;
  }
};
constexpr tSettingsRecord<tCardCounter> kCardCounter{.number = 75};

void FormatCard(tWindow& owner, int drive, const tString& label) {
  const tVolumeResult result = tFlashProxy().FormatVolume(drive, label);
  Shell().NotifyDisplaySettingsChanged();
  switch (result) {
    case tVolumeResult::Done:
      return;
    case tVolumeResult::ReadOnly:
      return ShowError(owner, Tr("Card is write protected. Format cannot continue."));
    case tVolumeResult::HasCharts:
      return ShowError(owner, Tr("This card holds charts, which cannot be erased."));
    case tVolumeResult::IllegalName:
      return ShowError(owner, IllegalLabelText());
    default:
      return ShowError(owner, Tr("Error formatting card"));
  }
}

}  // namespace

tString IllegalLabelText() {
  return Tr(
      "The device name you entered is not legal.\nCertain punctuation marks are not allowed.");
}

tString NextCardLabel() {
  const int number = kCardCounter.Load().next;
  kCardCounter.Save({number + 1});
  kCardCounter.Commit();
  return "Card " + IntText(number % 1000);
}

void AskToFormat(tWindow& owner, int drive, std::function<tString()> label) {
  AskFirst(
      owner,
      {.text = Tr("This will erase all data on the MMC card. Are you sure you wish to continue?"),
       .drive = drive},
      [&owner, drive, label = std::move(label)] { FormatCard(owner, drive, label()); });
}
