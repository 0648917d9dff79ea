#include "dialogs/nav/transfer/transfer_outcome.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "nav/store_error.h"

namespace {

tString LeftOutText(const tUserDataCount& leftOut) {
  const std::pair<const char*, int> kinds[] = {{"Waypoints", leftOut.waypoints},
                                               {"Routes", leftOut.routes},
                                               {"Trails", leftOut.trails},
                                               {"Icons", leftOut.icons}};
  tString text = Tr("Only a part of the file could be loaded. Left out:");
  for (const auto& [name, count] : kinds) {
    if (count > 0) text += "\n" + Tr("%s: %s", {Tr(name), IntText(count)});
  }
  return text;
}

}  // namespace

tTransferOutcome LoadOutcome(const tLoadReport& report) {
  switch (report.result) {
    case kLoaded:
      if (!report.leftOut.IsNone()) return {LeftOutText(report.leftOut)};
      return {Tr("User data loaded successfully."), false};
    case kNoSpace:
      return {StoreErrorText(kStorageFull, tStoredItem::Waypoint)};
    case kLoadFailed:
      return {StoreErrorText(kStorageFailed, tStoredItem::Waypoint)};
    case kFileNotFound:
      return {Tr("User data file was not found on the selected drive.")};
    case kWrongVersion:
      return {
          Tr("User data file version is not compatible with the current unit software version.")};
    case kFileDamaged:
      return {Tr("The file is damaged. Nothing was loaded.")};
  }
  return {};
}

tTransferOutcome SaveOutcome(tVolumeResult result, const tVolumeInfo& card) {
  if (result == tVolumeResult::Done) return {Tr("User data saved successfully."), false};
  if (!card.present || !card.mounted) {
    return {Tr("The MMC card was removed. Nothing was saved.")};
  }
  if (card.isWriteProtected) return {Tr("The MMC card is write protected.")};
  if (result != tVolumeResult::Full) return {Tr("Unable to open file for write.")};
  return {Tr(
      "There is not enough space on the selected MMC card or Harddrive to store the user data.")};
}

tTransferOutcome LayoutOutcome(tLayoutResult result, const tVolumeInfo& card) {
  switch (result) {
    case tLayoutResult::NotOpened:
      return LoadOutcome({kFileNotFound});
    case tLayoutResult::Damaged:
      return LoadOutcome({kFileDamaged});
    case tLayoutResult::CardFull:
      return SaveOutcome(tVolumeResult::Full, card);
    case tLayoutResult::WriteFailed:
      return SaveOutcome(tVolumeResult::Failed, card);
    case tLayoutResult::Done:
      break;
  }
  return {};
}
