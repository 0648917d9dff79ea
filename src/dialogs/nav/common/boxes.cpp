#include "dialogs/nav/common/boxes.h"

#include "core/text/translate.h"
#include "ui/toolkit/message_box.h"

namespace {

std::function<void(int)> OnButton(int button, std::function<void()> act) {
  return [button, act = std::move(act)](int answer) {
    if (answer == button && act) act();
  };
}

void ShowOver(tWindow& owner, const char* title, tNotice notice) {
  notice.title = Tr(title, owner.Language());
  ShowNotice(tRef<tWindow>(&owner), notice);
}

}  // namespace

void ShowError(tWindow& owner, const tString& text) {
  ShowOver(owner, "Error", {.text = text, .icon = kErrorIcon, .reportsExit = false});
}

void ShowNote(tWindow& owner, const tString& text, int closeAfterMs) {
  ShowOver(owner, "Notice",
           {.text = text, .icon = kNoticeIcon, .closeAfterMs = closeAfterMs, .reportsExit = false});
}

void AskFirst(tWindow& owner, const tString& question, std::function<void()> onYes) {
  ShowOver(owner, "Warning",
           {.text = question,
            .icon = kQuestionIcon,
            .buttons = {Tr("Yes", owner.Language()), Tr("No", owner.Language())},
            .standard = 2,
            .onAnswer = OnButton(1, std::move(onYes))});
}

void AskToCorrect(tWindow& owner, const tString& complaint, std::function<void()> onCancel) {
  ShowOver(owner, "Error",
           {.text = complaint,
            .icon = kErrorIcon,
            .buttons = {Tr("Change", owner.Language()), Tr("Cancel", owner.Language())},
            .onAnswer = OnButton(2, std::move(onCancel))});
}

bool CheckAsked(tWindow& owner, bool isAsked) {
  if (!isAsked) ShowError(owner, Tr("The search could not be started.", owner.Language()));
  return isAsked;
}

bool CheckStored(tWindow& owner, tStoreResult result, tStoredItem item) {
  if (result != kStored) ShowError(owner, StoreErrorText(result, item, owner.Language()));
  return result == kStored;
}
