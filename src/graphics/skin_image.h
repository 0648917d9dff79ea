#pragma once

#include <memory>
#include <string>

#include "graphics/pixmap.h"

class tCanvas;

/** A picture from a GIF (also moving), JPEG or BMP file on the instrument's drives. Copies share
 *  it. It follows the display mode like everything drawn. */
class tSkinImage {
 public:
  /** `name` has its extension. Without a folder it is looked for in the skin's folder and then the
   *  default ones; a name that begins with a drive letter stands by itself. False, with an empty
   *  image, when there is no such file or it cannot be read. */
  bool Load(const std::string& name, const std::string& folder = "");
  bool EnsureLoaded() const { return picture != nullptr; }

  /** Moves a moving picture on by the time since it began. Alpha: sixty-fourths of the ground that
   *  shine through. */
  void Draw(tCanvas& canvas, int x, int y, int alpha = 0) const;

  /** In pixels; 0 without a picture. */
  int Width() const;
  int Height() const;
  /** What Draw would show now, for scaled copies. */
  tPixmap Picture() const;

  /** Pixels of value 255 are left out. */
  bool keyed = true;

 private:
  struct tFrames;
  std::shared_ptr<tFrames> picture;
};
