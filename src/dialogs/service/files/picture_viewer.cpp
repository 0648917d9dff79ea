#include "dialogs/service/files/picture_viewer.h"

#include "core/text/translate.h"
#include "dialogs/service/files/drives.h"
#include "graphics/pictures/picture.h"
#include "graphics/shown_picture.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"

namespace {

constexpr tSize kScreen{800, 600};

class tPictureViewerWindow : public tWindow {
 public:
  tPictureViewerWindow(const tRef<tWindow>& opener, const tPixmap& picture)
      : tWindow(opener, kPictureViewerDialog, tRect::At({80, 60}, {640, 480})), picture(picture) {}

  void Open() override {
    SetTitle(Tr("Graphic Viewer"));
    Centre();
  }
  void Draw() override {
    tWindow::Draw();
    Canvas().SetClipRect(tRect::At({0, 0}, kScreen));
    Canvas().DrawPixmap(corner.x, corner.y, picture.Shown(), true);
  }

  void OnLeft(bool pressed) override { Move(-1, 0, pressed); }
  void OnRight(bool pressed) override { Move(1, 0, pressed); }
  void OnUp(bool pressed) override { Move(0, -1, pressed); }
  void OnDown(bool pressed) override { Move(0, 1, pressed); }
  void OnEnt(bool pressed) override {
    if (pressed) Centre();
  }

 private:
  void Centre() {
    corner = {(Place().left + Place().right - picture.Size().width) / 2,
              (Place().top + Place().bottom - picture.Size().height) / 2};
    RequestFullRedraw();
  }
  /** The picture may reach out of the window, and uncover what lies there. */
  void Move(int dx, int dy, bool pressed) {
    if (!pressed) return;
    corner = {corner.x + dx, corner.y + dy};
    RequestFullRedraw();
  }

  tShownPicture picture;  // at night it would dazzle
  tScreenPoint corner;
};

}  // namespace

void OpenPictureViewer(tWindow& opener, std::int32_t fileId) {
  const auto bytes = ReadFileInOnePiece(fileId);
  const tPixmap picture = bytes ? DecodeJpegMemory(*bytes, kScreen) : tPixmap();
  if (!picture) return ShowError(opener, Tr("Error loading file."));
  OpenPopup<tPictureViewerWindow>(tRef<tWindow>(&opener), picture);
}
