#include "dialogs/service/files/copy_progress.h"

#include "dialogs/service/percent.h"
#include "services/cards/card_watcher.h"
#include "ui/toolkit/percent_bar.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"

namespace {

enum { kBar, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::PercentBar, kBar, {24, 40, 257, 57}},
    {tControlKind::Title, kTitle, {}, "Copying..."},
};

class tCopyProgressWindow : public tWindow {
 public:
  tCopyProgressWindow(const tRef<tWindow>& opener, const tString& name, std::int32_t copyId,
                      std::function<void(bool)> onEnd)
      : tWindow(opener, kCopyProgressDialog, tSize{305, 121}),
        name(name),
        copyId(copyId),
        onEnd(std::move(onEnd)) {
    events = {kCardNoticeEvent};
  }

  void BuildControls() override { CreateControls(kControls); }
  void Open() override { Control(kBar).SetLabel(name); }
  void OnTimer(int) override { OnDataChanged(); }
  void OnExit(bool pressed) override {
    if (pressed) Beep();
  }

  /** Also on opening: a small file is done before the window listens. */
  void OnDataChanged() override {
    const tCardWatcher::tCopyProgress copy = CardWatcher().CopyProgress();
    if (copy.fileId != copyId || IsClosing()) return;
    Control<tPercentBar>(kBar).SetValue(copy.ended ? 100 : PercentOf(copy.copied, copy.total));
    if (!copy.ended) return;
    Close();
    onEnd(copy.result == tVolumeResult::Done);
  }

 private:
  const tString name;
  const std::int32_t copyId;
  const std::function<void(bool)> onEnd;
};

}  // namespace

void ShowCopyProgress(tWindow& opener, const tString& name, std::int32_t copyId,
                      std::function<void(bool isCopied)> onEnd) {
  OpenPopup<tCopyProgressWindow>(tRef<tWindow>(&opener), name, copyId, std::move(onEnd));
}
