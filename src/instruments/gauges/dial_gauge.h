#pragma once

#include <array>
#include <optional>

#include "instruments/gauges/cut_out.h"
#include "instruments/gauges/dial_design.h"

class tCanvas;
class tDialPen;

/** Shows one value on a dial, or on a counter:
 *
 *      tDialInfo info;  // 0 to 100 over 260 degrees, white
 *      info.unitstext = "kn";
 *      dial.SetDialInfo(info, {400, 400});
 *      dial.SetValue(knots);
 *      dial.Paint(canvas, corner, fix.valid);
 *
 *  All three may be called for each picture. The face is drawn once, and again only when the
 *  settings, the size or the display mode have changed. */
class tDialGauge {
 public:
  static constexpr int kUsualFont = 11;

  /** A picture that the settings name is read from a card, and may bring a size of its own. */
  void SetDialInfo(const tDialInfo& info, tSize size, int font = kUsualFont);
  /** A clock has three needles: hours, minutes and seconds. Needles stop at the scale's ends. Without a
   *  value there is no needle. */
  void SetValue(std::optional<double> value, int needle = 0);
  /** The needles and digits of a value that is not valid blink. Keeps within the canvas's clip rectangle. */
  void Paint(tCanvas& canvas, tScreenPoint corner, bool isValid);

  /** The part of the dial that carries anything, from its top left corner. */
  tRect GetUsedRect() const { return design ? design->UsedRect() : tRect(); }

 private:
  struct tOrder {
    tDialInfo info;
    tSize size;
    int font = 0;
    std::size_t cards = 0;  // on which the picture was looked for
  };

  void DrawNeedles(const tDialPen& pen) const;
  void DrawNeedle(const tDialPen& pen, int needle, bool isTail) const;
  void DrawCounter(tCanvas& canvas, tScreenPoint middle) const;

  tOrder order;
  std::optional<tDialDesign> design;
  tCutOut face;
  std::optional<unsigned> faceLook;  // tDisplay::LookChanges() when it was drawn
  std::array<std::optional<double>, 3> values{};
};

/** One character in each box, light on dark as on a mechanical counter; the row's middle is at
 *  `x`. */
void DrawBoxedCharacters(tCanvas& canvas, int x, int top, const tString& text, int font);
