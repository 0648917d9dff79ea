#include "dialogs/service/notices.h"

#include "core/text/translate.h"
#include "ui/toolkit/message_box.h"

void TellNews(tWindow& owner, const tString& title, const tString& text, int ms) {
  ShowNotice(tRef<tWindow>(&owner),
             {.title = title, .text = text, .icon = kNoticeIcon, .closeAfterMs = ms});
}

void AskYesOrNo(tWindow& owner, const tString& title, const tString& text,
                std::function<void(bool yes)> onAnswer) {
  ShowNotice(tRef<tWindow>(&owner),
             {.title = title,
              .text = text,
              .icon = kQuestionIcon,
              .buttons = {Tr("Yes"), Tr("No")},
              .standard = 2,
              .onAnswer = [onAnswer](int answer) { onAnswer(answer == 1); }});
}
