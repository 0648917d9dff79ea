#pragma once

#include "core/news.h"
#include "core/text/string.h"
#include "graphics/rect.h"

class tCanvas;

// What the test bench's proofreader hears of the texts on their way to the screen.

struct tDrawnText {
  const tCanvas* canvas;
  tString text;
  int font;
  /** Around all that its letters would blacken if nothing clipped them; of a turned text only its point. */
  tRect ink;
  tRect clip;
};
/** Told only while screen texts are kept (screen_texts.h). */
tNews<const tDrawnText&>& TextDrawn();

/** What has become of a text for want of room: its end is missing, or a word is broken in two. It
 *  may be a trial that is never drawn. */
tNews<const tString&>& TextMaimed();
