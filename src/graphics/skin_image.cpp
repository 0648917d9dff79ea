#include "graphics/skin_image.h"

#include "graphics/canvas.h"
#include "graphics/pictures/picture.h"
#include "graphics/shown_picture.h"
#include "graphics/skin_files.h"
#include "host/clock.h"

struct tSkinImage::tFrames {
  struct tFrame {
    tShownPicture picture;
    std::int64_t endMs;  // since the begin of a round
  };
  std::vector<tFrame> frames;
  std::int64_t beginMs = host::TheClock().Milliseconds();

  tFrame& Now() {
    const std::int64_t round = frames.back().endMs;
    if (round == 0) return frames.front();
    const auto at = (host::TheClock().Milliseconds() - beginMs) % round;
    for (auto& frame : frames) {
      if (at < frame.endMs) return frame;
    }
    return frames.back();
  }
};

bool tSkinImage::Load(const std::string& name, const std::string& folder) {
  picture.reset();
  const bool hasDrive = name.size() > 1 && name[1] == ':';
  const auto file = folder.empty() && !hasDrive ? ReadSkinFile(name) : ReadWholeFile(folder + name);
  if (!file) return false;
  const auto read = ReadPicture(*file);
  if (read.empty()) return false;
  auto frames = std::make_shared<tFrames>();
  for (std::int64_t endMs = 0; const auto& frame : read) {
    endMs += read.size() > 1 ? std::max(frame.delayMs, 20) : 0;
    frames->frames.push_back({tShownPicture(frame.pixels), endMs});
  }
  picture = std::move(frames);
  return true;
}

void tSkinImage::Draw(tCanvas& canvas, int x, int y, int alpha) const {
  if (picture) canvas.DrawPixmap(x, y, Picture(), keyed, alpha);
}

int tSkinImage::Width() const { return picture ? picture->frames[0].picture.Size().width : 0; }
int tSkinImage::Height() const { return picture ? picture->frames[0].picture.Size().height : 0; }
tPixmap tSkinImage::Picture() const { return picture ? picture->Now().picture.Shown() : tPixmap(); }
