#include "ui/toolkit/notices.h"

#include <utility>

namespace {

tRef<tMessageBox> ShowOver(tWindow& owner, const tNotice& notice) {
  return ShowNotice(tRef<tWindow>(&owner), notice);
}

}  // namespace

void ShowNote(tWindow& owner, const tString& text, int closeAfterMs, const tString& title) {
  ShowOver(owner, {.title = title,
                   .text = text,
                   .icon = kNoticeIcon,
                   .closeAfterMs = closeAfterMs,
                   .reportsExit = false});
}

void ShowWarning(tWindow& owner, const tString& text, const tString& title) {
  ShowOver(owner, {.title = title, .text = text, .icon = kWarningIcon, .reportsExit = false});
}

void ShowError(tWindow& owner, const tString& text, const tString& title) {
  ShowOver(owner, {.title = title, .text = text, .icon = kErrorIcon, .reportsExit = false});
}

void TellFirst(tWindow& owner, const tStatement& statement, std::function<void()> goOn) {
  const auto onAnswer = [goOn = std::move(goOn), needsButton = statement.exitGivesUp](int button) {
    if (goOn && (button > 0 || !needsButton)) goOn();
  };
  const auto box = ShowOver(owner, {.title = statement.title,
                                    .text = statement.text,
                                    .icon = statement.icon,
                                    .buttons = {statement.button},
                                    .closeAfterMs = statement.closeAfterMs,
                                    .onAnswer = onAnswer});
  if (!box) onAnswer(0);
}

void AskFirst(tWindow& owner, const tQuestion& question, std::function<void()> onYes,
              std::function<void()> onNo) {
  const auto onAnswer = [onYes = std::move(onYes), onNo = std::move(onNo)](int answer) {
    if (const auto& act = answer == 1 ? onYes : onNo) act();
  };
  const auto box = ShowOver(owner, {.title = question.title,
                                    .text = question.text,
                                    .icon = question.icon,
                                    .buttons = {Tr("Yes"), Tr("No")},
                                    .standard = question.beginsWithYes ? 1 : 2,
                                    .drive = question.drive,
                                    .onAnswer = onAnswer});
  if (!box) onAnswer(0);
}

void AskFirst(tWindow& owner, const tString& question, std::function<void()> onYes,
              std::function<void()> onNo) {
  AskFirst(owner, tQuestion{question}, std::move(onYes), std::move(onNo));
}

void AskEither(tWindow& owner, const tString& question, const tString& first, const tString& second,
               std::function<void(bool isFirst)> onAnswer) {
  ShowOver(owner,
           {.title = Tr("Question"),
            .text = question,
            .icon = kQuestionIcon,
            .buttons = {first, second},
            .reportsExit = false,
            .onAnswer = [onAnswer = std::move(onAnswer)](int answer) { onAnswer(answer == 1); }});
}

void AskToCorrect(tWindow& owner, const tString& complaint, std::function<void()> onCancel,
                  bool exitCancels) {
  ShowOver(owner, {.title = Tr("Error"),
                   .text = complaint,
                   .icon = kErrorIcon,
                   .buttons = {Tr("Change"), Tr("Cancel")},
                   .reportsExit = exitCancels,
                   .onAnswer = [onCancel = std::move(onCancel)](int answer) {
                     if (answer != 1) onCancel();
                   }});
}

void tBusyBox::Show(tWindow& owner, const tString& text, std::function<void()> onLeft) {
  Close();
  const bool reportsExit = static_cast<bool>(onLeft);
  box = ShowOver(owner, {.title = Tr("Working..."),
                         .text = text,
                         .icon = kNoticeIcon,
                         .reportsExit = reportsExit,
                         .onAnswer = [onLeft = std::move(onLeft)](int) { onLeft(); }});
}

bool tBusyBox::Close() {
  const auto shown = std::exchange(box, nullptr);
  if (shown) shown->Close();
  return bool(shown);
}

void DrawBusyMark(const tWindow& window) {
  constexpr int kFont = 12, kMargin = 3;
  tCanvas& canvas = window.Canvas();
  canvas.SetClipRect(window.Place());
  canvas.SelectFont(kFont);
  canvas.DrawText(window.Place().left + kMargin, window.Place().bottom - kMargin, "(Busy)",
                  kTextBottom | kTextOutlined);
}
