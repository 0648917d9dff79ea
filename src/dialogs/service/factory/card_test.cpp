#include "core/text/number_text.h"
#include "dialogs/service/factory/factory_reset.h"
#include "dialogs/service/factory/test_screen.h"
#include "dialogs/service/factory/test_screens.h"
#include "graphics/graphics.h"
#include "kernel/host/device_model.h"
#include "storage/devices/card_info.h"
#include "storage/file_system_lock.h"
#include "storage/flash_proxy.h"
#include "storage/volume_type.h"
#include "ui/shell/software_version.h"
#include "ui/toolkit/window_factory.h"
#include "ui/toolkit/window_names.h"

namespace {

/** The field of a slot has its number. */
enum { kCardA, kCardB, kTitle };
constexpr tControlTemplate kControls[] = {
    {tControlKind::NameEntry, kCardA, {64, 76, 209, 57}, "Card A"},
    {tControlKind::NameEntry, kCardB, {360, 76, 209, 57}, "Card B"},
    {tControlKind::Title, kTitle, {}, "MMC Card Test"},
};

constexpr int kFont = 12;

std::vector<tString> DetailsOf(int slot) {
  tFileSystemGuard guard;
  const tCardInfo& card = CardInfo(slot);
  const tString kind = card.kind == tCardKind::Sd    ? "SD Card"
                       : card.kind == tCardKind::Mmc ? "MMC Card"
                                                     : "No Card";
  return {"Card Type: " + kind,
          "MID: " + IntText(card.manufacturerId),
          "SS#: " + IntText(card.serialNumber),
          "CID: " + tString(card.cidText),
          "MaxClock: " + IntText(card.transferClockHz),
          "DAT(uS): " + IntText(card.accessTimeNs / 1000),
          "Num Blocks: " + IntText(card.sectorCount),
          "Con Ver: " + IntText(card.csdVersion)};
}

std::vector<tString> SoftwareLines() {
  const tSoftwareVersion& version = kSoftwareVersion;
  return {GetModelGpsOption() == tGpsOption::BuiltIn ? "" : "Serial #: WIN32", GetProgramBaseName(),
          "Version " + IntText(version.major) + "." + IntText(version.minor) + "." +
              IntText(version.revision),
          kBuildLabel, version.build};
}

class tMmcCardTestScreen : public tTestScreen {
 public:
  using tTestScreen::tTestScreen;

  void BuildControls() override { CreateReadouts(kControls); }
  void OnDataChanged() override;
  void Draw() override;

  void OnUp(bool pressed) override { OnMenu(pressed); }
  void OnRight(bool pressed) override { OnMenu(pressed); }
  void OnDown(bool pressed) override {
    showsDetails = showsDetails || !pressed;
    OnMenu(pressed);
  }
  void OnMenu(bool pressed) override {
    if (!pressed) OnDataChanged();
  }
  void OnZoomOut(bool pressed) override {
    if (pressed && !std::exchange(isReset, true)) RunFactoryReset();
  }
  void OnLeft(bool) override {}
  void OnPages(bool) override {}

 private:
  bool showsDetails = false;
  bool isReset = false;
};

void tMmcCardTestScreen::OnDataChanged() {
  const tFlashProxy flash;
  for (int drive = 0, slot = 0; drive < flash.GetVolumeCount(); ++drive) {
    const tVolumeInfo volume = flash.GetVolumeInfo(drive);
    if (IsCardVolumeType(volume.type)) SetVerdict(slot++ % kCardSlots, volume.present);
  }
  RequestFullRedraw();
}

void tMmcCardTestScreen::Draw() {
  tTestScreen::Draw();
  tCanvas& canvas = Canvas();
  canvas.SelectFont(kFont);
  const int line = tGraphics::GetFontMetrics(kFont).height;
  int y = 600 - 7 * line;
  for (const tString& text : SoftwareLines()) canvas.DrawText(400, y += line, text, kTextCentred);
  if (!showsDetails) return;

  constexpr int kColumnWidth = 290;
  for (const int slot : {kCardA, kCardB}) {
    const tRect field = Control(slot).GetRect();
    y = field.bottom;
    for (const tString& text : DetailsOf(slot)) {
      canvas.SelectFont(tGraphics::FitText(kFont, text, kColumnWidth));
      canvas.DrawText(field.left, y += 20, text);
    }
  }
}

}  // namespace

void AddCardTest() { AddWindow<tMmcCardTestScreen>(kCardTestDialog); }
