#include "kernel/host/lcd.h"

#include <algorithm>
#include <atomic>

#include "core/news.h"
#include "kernel/host/frame_buffer.h"

namespace {

std::atomic<std::int16_t> contrast = 5;
std::atomic<std::int16_t> brightness = 5;
std::atomic<std::int16_t> contrastTrim = 0;

tNews<>& LevelChanged() {
  static tNews<> news;
  return news;
}

std::uint8_t WithContrast(std::uint8_t channel) {
  if (channel < 16 || channel > 240) return channel;
  return static_cast<std::uint8_t>(std::clamp(128 + (contrast + 5) * (channel - 128) / 10, 0, 255));
}

}  // namespace

void SetLcdContrast(std::int16_t level) {
  contrast = level;
  LevelChanged().Tell();
}

void SetLcdBrightness(std::int16_t level) {
  if (brightness.exchange(level) == level) return;
  LevelChanged().Tell();
  TellLightChange();
}

std::int16_t LcdBrightness() { return brightness; }

void ApplyLcdContrastRgb(std::uint8_t& r, std::uint8_t& g, std::uint8_t& b) {
  for (auto* channel : {&r, &g, &b}) *channel = WithContrast(*channel);
}

std::int16_t GetContrastPot() { return contrastTrim; }
void SetContrastPot(std::int16_t trim) { contrastTrim = trim; }

void OnLcdLevelChange(std::function<void()> rebuildPalette) {
  LevelChanged().Listen(std::move(rebuildPalette));
}
