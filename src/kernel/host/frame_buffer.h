#pragma once

#include <cstdint>
#include <functional>
#include <vector>

/** The emulated screen. A pixel is RGB555: red in bits 10 to 14, blue in bits 0 to 4. */
constexpr int kScreenWidth = 800;
constexpr int kScreenHeight = 600;
constexpr int kScreenPixels = kScreenWidth * kScreenHeight;

/** The frame bitmap, row after row without gaps. It lives as long as the program, with a window or
 *  without. One may draw straight into it; nobody sees it before the next PresentFrame. */
std::uint16_t* GetFrameBufferPixels();
/** Black. Before the tasks start, so that none of them is held up while the PC finds the memory. */
void ClearFrameBuffer();

/** Shows a whole frame: the frame bitmap's own pixels, or others that are copied into it first. */
void PresentFrame(const std::uint16_t* pixels);

/** Copies the frame last presented, black while the display is off. For any thread. */
using tFrame = std::vector<std::uint16_t>;
tFrame ShownFrame();

/** Dark or lit; a lit screen shows the last frame again. */
void SetLcdDisplayPower(bool on);

/** The lamp behind the frame shines otherwise. */
void TellLightChange();

/** Called after each change of what ShownFrame gives (the same frame again is none) and of its
 *  light, on the changing thread and outside all locks; it must return at once. */
void WatchFrames(std::function<void()> onFrame);
