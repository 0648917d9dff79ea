#pragma once

#include "graphics/pixmap.h"

/** A picture that follows the display: it is kept in its day colours, and worked out anew when the
 *  display mode or the contrast has changed since it was last shown. */
class tShownPicture {
 public:
  tShownPicture() = default;
  explicit tShownPicture(tPixmap inDayColours) : source(std::move(inDayColours)) {}

  tSize Size() const { return source.Size(); }
  explicit operator bool() const { return static_cast<bool>(source); }
  /** Shares the pixels; the day's when memory is short. */
  tPixmap Shown();

 private:
  tPixmap source;
  tPixmap shown;
  unsigned lookSeen = 0;
};
