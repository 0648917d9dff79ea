#include "graphics/graphics.h"

#include <atomic>

#include "core/settings_record.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/host/lcd.h"
#include "kernel/server.h"

namespace {

struct tUserScheme {
  tColourScheme indexes{};
  void Fields(auto& record) { record.UInt8(indexes); }
};

constexpr tSettingsRecord<tScreenOptions> kScreenOptions{.number = 1};
constexpr tSettingsRecord<tUserScheme> kUserScheme{.number = 2};

std::atomic<bool> displayPower = true;

void Show(const tScreenOptions& options) {
  SetLcdContrast(options.contrast);
  SetLcdBrightness(options.brightness);
  tDisplay::SetMode(static_cast<tDisplayMode>(options.displayMode));
}

tRef<tCanvas>& ScreenCanvas() {
  static tRef<tCanvas> canvas;
  return canvas;
}

}  // namespace

tSharedHandle tGraphics::CreateSurface(tSize size) {
  const tPixmap picture(size);
  if (!picture) return {};
  picture.Fill(tDisplay::PalettePixel(kBlack));
  const auto surface = MakeRef<tDrawState>(picture);
  return surface ? tSharedHandle(surface) : tSharedHandle();
}

tScreenOptions tGraphics::GetScreenOptions() { return kScreenOptions.Load(); }

void tGraphics::SetScreenOptions(const tScreenOptions& options) {
  tScreenOptions sound = options;
  sound.Mend();
  kScreenOptions.Save(sound);
  Show(sound);
}

std::optional<tColourScheme> tGraphics::GetUserColourScheme() {
  const auto scheme = kUserScheme.LoadStored();
  return scheme ? std::optional(scheme->indexes) : std::nullopt;
}

void tGraphics::ReloadSettings() {
  if (const auto scheme = GetUserColourScheme()) tDisplay::SetUserScheme(*scheme);
  Show(GetScreenOptions());
}

bool tGraphics::GetDisplayPower() { return displayPower; }

void tGraphics::SetDisplayPower(bool on) {
  displayPower = on;
  SetLcdDisplayPower(on);
}

void tGraphics::ToggleDisplayPower() { SetDisplayPower(!displayPower); }

const tRef<tCanvas>& SystemScreenCanvas() { return ScreenCanvas(); }

void StartGraphicsServer() {
  tGraphics::ReloadSettings();
  const auto canvas = MakeRef<tCanvas>();
  if (canvas) canvas->UseFrameBuffer();
  ScreenCanvas() = canvas;
  StartServerWithoutAddress(tComponent::Graphics);
}
