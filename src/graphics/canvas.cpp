#include "graphics/canvas.h"

#include "graphics/display.h"
#include "kernel/host/frame_buffer.h"

namespace {

constexpr std::size_t kDeepestState = 10;
constexpr int kWidestLine = 400;

}  // namespace

void tCanvas::Attach(const tSharedHandle& newSurface) {
  surface = newSurface;
  state = tDrawState::Of(surface);
}

void tCanvas::UseFrameBuffer() {
  const tPixmap frame(GetFrameBufferPixels(), {kScreenWidth, kScreenHeight});
  if (state) {
    state->pixmap = frame;
    state->settings.clip = {0, 0, kScreenWidth - 1, kScreenHeight - 1};
    return;
  }
  if (const auto screen = MakeRef<tDrawState>(frame)) Attach(tSharedHandle(screen));
}

tSize tCanvas::GetSize() const { return state ? state->pixmap.Size() : tSize{}; }

void tCanvas::SetClipRect(int left, int top, int right, int bottom) {
  if (!state) return;
  if (left > right) std::swap(left, right);
  if (top > bottom) std::swap(top, bottom);
  const tSize size = GetSize();
  state->settings.clip =
      tRect{left, top, right, bottom}.And({0, 0, size.width - 1, size.height - 1});
}

tRect tCanvas::ClipRect() const { return state ? state->settings.clip : tRect{}; }

void tCanvas::SetColor(int slot, int paletteIndex) {
  if (state) state->SetSlot(slot, paletteIndex);
}

void tCanvas::SetLogicalColor(int slot, int logicalColour) {
  if (!state) return;
  const bool known = logicalColour >= 0 && logicalColour < kLogicalColours;
  state->SetSlot(slot, kNoColour, known ? logicalColour : kColourNone);
}

void tCanvas::SetRestingColours() {
  if (state) state->RestColours();
}

void tCanvas::SelectFont(int font) {
  if (state) state->settings.font = font;
}

void tCanvas::SelectIconSet(int set) {
  if (state) state->iconSet = set;
}

void tCanvas::SetFillPattern(std::uint32_t bits, int length) {
  if (!state) return;
  if (length < 1 || length > 32) length = 32;
  const std::uint32_t used = length == 32 ? bits : bits & ((1u << length) - 1);
  if (used == 0 && bits != 0) length = 32;
  state->settings.pattern = {bits, length};
}

void tCanvas::SetPatternBitmap(int icon) {
  if (state) state->patternIcon = icon;
}

void tCanvas::SetLineScale(int width) {
  if (state) state->lineScale = std::clamp(width, 1, kWidestLine);
}

void tCanvas::SetLineExtent(int n) {
  if (state) state->lineExtent = 4 * std::clamp(n, 1, kWidestLine);
}

void tCanvas::PushState() {
  if (state && state->saved.size() < kDeepestState) state->saved.push_back(state->settings);
}

void tCanvas::PopState() {
  if (!state || state->saved.empty()) return;
  state->settings = state->saved.back();
  state->saved.pop_back();
  state->RefreshColours();
}

void tCanvas::PresentToScreen() {
  if (state && GetSize() == tSize{kScreenWidth, kScreenHeight} &&
      state->pixmap.stride == kScreenWidth) {
    state->texts.Present();
    PresentFrame(state->pixmap.pixels);
  }
}
