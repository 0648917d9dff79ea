#pragma once

#include <memory>
#include <string>

#include "graphics/pixmap.h"

class tCanvas;
struct tPicture;

/** A picture from a file: GIF (also moving), JPEG or BMP, told by its first bytes. Copies share it.
 *  Pictures lie in the skin's folder, in a folder given, or anywhere on the instrument's drives. */
class tSkinImage {
 public:
  /** Without a folder the skin's own and then the default skins' are searched, and the image is
   *  loaded again when the skin changes. False, with an empty image, when there is no such file or
   *  it cannot be read. */
  bool Load(const std::string& name, const std::string& folder = "");
  /** True when there is an image, after a look whether the skin has changed. */
  bool EnsureLoaded();
  bool IsLoaded() const { return picture != nullptr; }

  /** Moves a moving picture on by the time since it was last drawn. Alpha: sixty-fourths of the
   *  ground that shine through. */
  void Draw(tCanvas& canvas, int x, int y, int alpha = 0);

  int Width() const;
  int Height() const;
  /** The frame that Draw shows now, for scaled copies. */
  tPixmap Picture() const;

  /** Pixels of value 255 are left out. Load sets it for pictures with transparent parts. */
  bool keyed = false;

 private:
  std::string name;
  std::string folder;
  int skinSeen = 0;
  std::shared_ptr<tPicture> picture;
};

/** The selected skin's folder, with drive letter and closing backslash. Chosen at the first call.
 */
const std::string& GetSkinFolder();
/** Where skin files lie when the skin lacks them: 0, 1 and 2; null from 3 on. */
const char* GetDefaultSkinFolder(int index);
