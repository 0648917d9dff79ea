#include "graphics/text_news.h"

// Never ended: tasks still draw while the process exits.

tNews<const tDrawnText&>& TextDrawn() {
  static auto& news = *new tNews<const tDrawnText&>;
  return news;
}

tNews<const tString&>& TextMaimed() {
  static auto& news = *new tNews<const tString&>;
  return news;
}
