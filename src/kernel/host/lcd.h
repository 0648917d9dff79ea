#pragma once

#include <cstdint>
#include <functional>

/** The analogue side of the screen. Contrast is worked into the colours when the palette is built,
 *  so a change has the palette built again; brightness is the lamp behind them. */

/** 5 leaves colours as they are; each step changes the slope around the middle by a tenth. */
void SetLcdContrast(std::int16_t level);
/** 10 is full light. */
void SetLcdBrightness(std::int16_t level);
std::int16_t LcdBrightness();

/** Each channel 0 to 255. */
void ApplyLcdContrastRgb(std::uint8_t& r, std::uint8_t& g, std::uint8_t& b);

/** The trim of the display that the factory screens adjust, -300 to 300. */
std::int16_t GetContrastPot();
void SetContrastPot(std::int16_t trim);

/** The owner of the palette has it built again here, on the task that changed a level. */
void OnLcdLevelChange(std::function<void()> rebuildPalette);
