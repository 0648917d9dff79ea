#include "graphics/screen_texts.h"

#include <utility>

#include "core/kernel_lock.h"

namespace {

bool kept = false;

// Never ended: tasks still present while the process exits.
std::vector<std::string>& Shown() {
  static auto& shown = *new std::vector<std::string>;
  return shown;
}

int PixelsOf(const tRect& box) { return box.IsEmpty() ? 0 : box.Width() * box.Height(); }

bool LiesMostlyIn(const tRect& box, const tRect& area) {
  return 2 * PixelsOf(box.And(area)) > PixelsOf(box);
}

}  // namespace

void KeepScreenTexts() { kept = true; }
bool AreScreenTextsKept() { return kept; }

std::vector<std::string> ScreenTexts() {
  tKernelLock lock;
  return Shown();
}

void tSurfaceTexts::Add(const tRect& box, std::string text) {
  if (box.IsEmpty()) return;
  std::erase_if(texts, [&](const tText& old) { return old.box == box; });
  texts.push_back({box, std::move(text)});
}

void tSurfaceTexts::Forget(const tRect& area) {
  std::erase_if(texts, [&](const tText& old) { return LiesMostlyIn(old.box, area); });
}

void tSurfaceTexts::CopyFrom(const tSurfaceTexts& source, int dx, int dy, const tRect& area) {
  for (auto& [from, text] : std::vector(source.texts)) {  // a copy: the source may be this one
    const tRect to{from.left + dx, from.top + dy, from.right + dx, from.bottom + dy};
    if (LiesMostlyIn(to, area)) Add(to.And(area), std::move(text));
  }
}

void tSurfaceTexts::Present() const {
  if (!kept) return;
  tKernelLock lock;
  Shown().clear();
  for (const tText& each : texts) Shown().push_back(each.text);
}
