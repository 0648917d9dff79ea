#pragma once

#include <string>
#include <vector>

#include "graphics/rect.h"

/** The test bench reads the screen: from this call on, surfaces remember the texts that are drawn
 *  on them. Before the tasks start. */
void KeepScreenTexts();
bool AreScreenTextsKept();

/** What the frame that was presented last says, in UTF-8 and in the order of drawing. */
std::vector<std::string> ScreenTexts();

/** The texts on one surface. They follow filled boxes, pictures and copies between surfaces, but
 *  not what is written straight into the pixels. */
class tSurfaceTexts {
 public:
  void Add(const tRect& box, std::string text);
  /** Forgets those of which more than half lies in the area. */
  void Cover(const tRect& area) {
    if (!texts.empty()) Forget(area);
  }
  /** Takes over those of a surface that land in the area when they are moved by (dx, dy). */
  void CopyFrom(const tSurfaceTexts& source, int dx, int dy, const tRect& area);
  /** Makes them the ScreenTexts. */
  void Present() const;

 private:
  struct tText {
    tRect box;
    std::string text;
  };
  void Forget(const tRect& area);

  std::vector<tText> texts;
};
