#include "dialogs/nav/transfer/transfer_outcome.h"

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "nav/store_error.h"

namespace {

tString LeftOutText(const tUserDataCount& leftOut, tLanguage language) {
  const std::pair<const char*, int> kinds[] = {{"Waypoints", leftOut.waypoints},
                                               {"Routes", leftOut.routes},
                                               {"Trails", leftOut.trails},
                                               {"Icons", leftOut.icons}};
  tString text = Tr("Only a part of the file could be loaded. Left out:", language);
  for (const auto& [name, count] : kinds) {
    if (count > 0) text += "\n" + Tr(name, language) + ": " + IntText(count);
  }
  return text;
}

}  // namespace

tTransferOutcome LoadOutcome(const tLoadReport& report, tLanguage language) {
  switch (report.result) {
    case kLoaded:
      if (!report.leftOut.IsNone()) return {LeftOutText(report.leftOut, language)};
      return {Tr("User data loaded successfully.", language), false};
    case kNoSpace:
      return {StoreErrorText(kStorageFull, tStoredItem::Waypoint, language)};
    case kLoadFailed:
      return {StoreErrorText(kStorageFailed, tStoredItem::Waypoint, language)};
    case kFileNotFound:
      return {Tr("User data file was not found on the selected drive.", language)};
    case kWrongVersion:
      return {Tr("User data file version is not compatible with the current unit software version.",
                 language)};
    case kFileDamaged:
      return {Tr("The file is damaged. Nothing was loaded.", language)};
  }
  return {};
}

tTransferOutcome SaveOutcome(bool isSaved, const tVolumeInfo& card, tLanguage language) {
  if (isSaved) return {Tr("User data saved successfully.", language), false};
  if (!card.mounted) return {Tr("The MMC card was removed. Nothing was saved.", language)};
  if (card.isWriteProtected) return {Tr("The MMC card is write protected.", language)};
  return {
      Tr("There is not enough space on the selected MMC card or Harddrive to store the user data.",
         language)};
}

tTransferOutcome LayoutOutcome(tLayoutResult result, const tVolumeInfo& card, tLanguage language) {
  switch (result) {
    case tLayoutResult::NotOpened:
      return LoadOutcome({kFileNotFound}, language);
    case tLayoutResult::Damaged:
      return LoadOutcome({kFileDamaged}, language);
    case tLayoutResult::WriteFailed:
      return SaveOutcome(false, card, language);
    case tLayoutResult::Done:
      break;
  }
  return {};
}
