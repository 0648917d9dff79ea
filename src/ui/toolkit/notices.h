#pragma once

#include <functional>

#include "core/text/translate.h"
#include "ui/toolkit/message_box.h"

/** The boxes that a window shows over itself; what none of them says is for a tNotice of its own
 *  (message_box.h). Texts are in the user's language already. The owner may have closed: it lives,
 *  and the callbacks run under its lock. */

// For a note that goes by itself: a few words, or a sentence.
constexpr int kUntilKey = 0, kGlanceMs = 3000, kReadingMs = 5000;

void ShowNote(tWindow& owner, const tString& text, int closeAfterMs = kUntilKey,
              const tString& title = Tr("Notice"));
void ShowWarning(tWindow& owner, const tString& text, const tString& title = Tr("Warning"));
void ShowError(tWindow& owner, const tString& text, const tString& title = Tr("Error"));

/** To be read before something goes on. */
struct tStatement {
  tString text;
  tString title = Tr("Notice");
  int icon = kNoticeIcon;
  /** Without one, any key goes on. */
  tString button = Tr("OK");
  int closeAfterMs = kUntilKey;
  /** Only the button goes on. */
  bool exitGivesUp = false;
};

/** Goes on however the user leaves the box, and at once when there is no memory for it. */
void TellFirst(tWindow& owner, const tStatement& statement, std::function<void()> goOn = {});

/** To be answered with Yes or No. */
struct tQuestion {
  tString text;
  tString title = Tr("Warning");
  int icon = kQuestionIcon;
  /** For what costs nothing: ENT alone says Yes. */
  bool beginsWithYes = false;
  /** What is meant lies on the card in this drive: the question goes when the card does, and none of
   *  the callbacks runs. */
  std::optional<int> drive = {};
};

/** EXIT says No, and so does a unit that has no memory for the box. */
void AskFirst(tWindow& owner, const tQuestion& question, std::function<void()> onYes,
              std::function<void()> onNo = {});
void AskFirst(tWindow& owner, const tString& question, std::function<void()> onYes,
              std::function<void()> onNo = {});

/** "Question", with two buttons. EXIT leaves without an answer. */
void AskEither(tWindow& owner, const tString& question, const tString& first, const tString& second,
               std::function<void(bool isFirst)> onAnswer);

/** An entry will not do: "Change" leads back to it. So does EXIT, unless it gives up as well. */
void AskToCorrect(tWindow& owner, const tString& complaint, std::function<void()> onCancel,
                  bool exitCancels = false);

/** "Working...", over a screen that waits for an answer. The box and its owner hold each other: the
 *  owner closes it in OnHide at the latest. */
class tBusyBox {
 public:
  /** `onLeft` runs when the user does not wait. */
  void Show(tWindow& owner, const tString& text, std::function<void()> onLeft = {});
  /** Only this box, whatever has come up over it since. False when none was shown. */
  bool Close();

 private:
  tRef<tMessageBox> box;
};

/** "(Busy)" in the lower left corner, for a screen that can be used while it waits. */
void DrawBusyMark(const tWindow& window);
