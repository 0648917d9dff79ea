#include "graphics/graphics.h"

#include <atomic>
#include <filesystem>
#include <fstream>

#include "core/settings_record.h"
#include "core/text/translate.h"
#include "core/text/translator.h"
#include "graphics/canvas.h"
#include "graphics/display.h"
#include "graphics/skin_files.h"
#include "kernel/host/frame_buffer.h"
#include "kernel/host/lcd.h"
#include "kernel/server.h"
#include "kernel/start.h"

namespace {

struct tUserScheme {
  tColourScheme indexes{};
  void Fields(auto& record) { record.UInt8(indexes); }
};

constexpr tSettingsRecord<tScreenOptions> kScreenOptions{.number = tScreenOptions::kRecord};
constexpr tSettingsRecord<tUserScheme> kUserScheme{.number = 2};

std::atomic<bool> displayPower = true;

void Show(const tScreenOptions& options) {
  SetLcdContrast(options.contrast);
  SetLcdBrightness(options.brightness);
  tDisplay::SetMode(static_cast<tDisplayMode>(options.displayMode));
}

std::optional<std::string> ReadSkinText(const std::string& name, std::size_t limit) {
  const auto bytes = ReadSkinFile(name);
  if (!bytes) return std::nullopt;
  return std::string(bytes->begin(), bytes->begin() + std::min(bytes->size(), limit));
}

/** Next to the program, where those who write language files have them at hand. */
void ReportSkinText(const std::string& name, const std::string& text, bool append) {
  const std::filesystem::path folder = HostFiles().folder;
  std::ofstream(folder / name, append ? std::ios::app : std::ios::trunc) << text;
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

tString ColourName(int paletteIndex) {
  static constexpr const char* kNames[] = {
      "Black",     "Blue",          "Green",        "Cyan",       "Red",         "Magenta",
      "Yellow",    "Light Gray",    "Dark Gray",    "Light Blue", "Light Green", "Light Cyan",
      "Light Red", "Light Magenta", "Light Yellow", "White"};
  return paletteIndex >= kBlack && paletteIndex <= kWhite ? Tr(kNames[paletteIndex]) : tString();
}

const tRef<tCanvas>& SystemScreenCanvas() { return ScreenCanvas(); }

void StartGraphicsServer() {
  Translator().SetFiles({.read = ReadSkinText, .report = ReportSkinText});
  const auto canvas = MakeRef<tCanvas>();
  if (canvas) canvas->UseFrameBuffer();
  ScreenCanvas() = canvas;
  StartServerWithoutAddress(tComponent::Graphics);
}
