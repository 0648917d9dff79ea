#include "ui/shell/groupmanager/backlight.h"

#include "graphics/graphics.h"

namespace {

constexpr int kFull = 10, kHalf = 5, kNone = 0;

int NextBrightness(int brightness) {
  if (brightness > kHalf) return kHalf;
  return brightness == kNone ? kFull : kNone;
}

}  // namespace

void StepBacklight(bool inFactoryTest) {
  const bool isLit = tGraphics::GetDisplayPower();
  if (inFactoryTest && isLit) return tGraphics::SetDisplayPower(false);

  tScreenOptions options = tGraphics::GetScreenOptions();
  options.brightness = static_cast<std::int16_t>(
      isLit && !inFactoryTest ? NextBrightness(options.brightness) : kFull);
  tGraphics::SetDisplayPower(true);
  tGraphics::SetScreenOptions(options);
}
