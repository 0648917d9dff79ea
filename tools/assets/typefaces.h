#pragma once

#include <ft2build.h>

#include <filesystem>
#include <map>
#include <string>
#include FT_FREETYPE_H
#include FT_MODULE_H

#include "tables.h"

/** The typefaces by file name, as the system has them installed. */
class tTypefaces {
 public:
  tTypefaces() {
    // Version 35 of the hinting engine moves stems onto whole pixels in both directions.
    FT_UInt hinting = 35;
    if (FT_Init_FreeType(&library) ||
        FT_Property_Set(library, "truetype", "interpreter-version", &hinting))
      Fail("FreeType doesn't start");
  }

  ~tTypefaces() { FT_Done_FreeType(library); }  // and its faces with it
  tTypefaces(const tTypefaces&) = delete;
  tTypefaces& operator=(const tTypefaces&) = delete;

  /** With the em's width and height in pixels; a width of 0 is as the height. */
  FT_Face At(const std::string& name, int width, int height) {
    auto& face = faces[name];
    if (!face && FT_New_Face(library, Find(name + ".ttf").c_str(), 0, &face))
      Fail(name + " can't be read");
    FT_Set_Pixel_Sizes(face, width, height);
    return face;
  }

 private:
  static std::string Find(const std::string& file) {
    for (auto& entry : std::filesystem::recursive_directory_iterator("/usr/share/fonts")) {
      if (entry.path().filename() == file) return entry.path();
    }
    Fail(file + " is missing: run scripts/install");
  }

  FT_Library library;
  std::map<std::string, FT_Face> faces;
};
