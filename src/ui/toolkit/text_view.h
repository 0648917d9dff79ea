#pragma once

#include <vector>

#include "ui/toolkit/control.h"

/** Running text to read: lines are wrapped, Up and Down scroll. A line may hold several texts at
 *  places of their own and icons beside them. */
class tTextView : public tControl {
 public:
  using tControl::tControl;
  tControlKind GetKind() const override { return tControlKind::TextView; }
  bool TakesFocus() const override { return CanScroll(); }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  void Clear();
  /** For the lines added from now on. */
  void SetLineFont(int font) { lineFont = font; }
  void SetLineHeight(int pixels) { lineHeight = pixels; }
  /** On a new line, or on the last one at `x`. */
  void AddText(const tString& text, bool newLine = true, int x = 0);
  /** Beside the last line. */
  void AddIcon(int icon, int x, int iconSet = 0);

  int LineCount() const { return static_cast<int>(lines.size()); }
  int FirstLine() const { return first; }
  void SetFirstLine(int line);
  bool CanScroll() const;
  /** One line; false at the ends. */
  bool Scroll(int by);

 protected:
  tSize LabelRoom() const override;

 private:
  struct tPart {
    tString text;
    int x;
    int font;
    int icon;
    int iconSet = 0;
  };
  struct tLine {
    std::vector<tPart> parts;
    int height;
  };
  int LastTop() const;
  /** Where the text stands, its margins aside. */
  tRect Frame() const;

  std::vector<tLine> lines;
  int first = 0;
  int lineFont = 12;
  int lineHeight = 0;  // 0: the font's
};
