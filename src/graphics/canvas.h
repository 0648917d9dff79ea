#pragma once

#include <span>

#include "core/ref.h"
#include "graphics/draw_state.h"
#include "graphics/pixmap.h"
#include "graphics/rect.h"
#include "graphics/styles.h"

class tString;

/** A pen for one surface. Everything on the screen is drawn through it.
 *
 *  Any coordinate will do: what lies outside the clip rectangle or the surface is left out, and a
 *  canvas without a surface draws nothing. Corners and end points belong to what is drawn.
 *
 *  Colours, font, pattern, clip and icon set belong to the surface, not to the canvas: a new canvas
 *  finds them as the last one left them. Styles, flags and slots have names in styles.h, logical
 *  colours and palette indexes in colours.h. */
class tCanvas : public tObject {
 public:
  tCanvas() = default;

  void Attach(const tSharedHandle& surface);
  const tSharedHandle& GetSurface() const { return surface; }
  /** Draws straight into the frame bitmap from now on; the screen shows it after the next
   *  PresentToScreen. A surface that is already bound keeps its colours and its font. */
  void UseFrameBuffer();
  /** 0 x 0 without a surface. */
  tSize GetSize() const;

  // ---- state of the surface

  /** Replaces the clip rectangle and stays until the next call, also after the caller returns.
   *  Corners may come in any order and lie outside. */
  void SetClipRect(int left, int top, int right, int bottom);
  void SetClipRect(const tRect& r) { SetClipRect(r.left, r.top, r.right, r.bottom); }
  tRect ClipRect() const;
  /** A palette index, or kNoColour, into a slot (tSlot). */
  void SetColor(int slot, int paletteIndex);
  /** A logical colour (0 to 99, tLogicalColour) into a slot. It follows the colour scheme. */
  void SetLogicalColor(int slot, int logicalColour);
  /** Every slot back to the colour it rests on. */
  void SetRestingColours();
  /** 1 to 41. */
  void SelectFont(int font);
  /** 0 to 99. Not part of what PushState keeps. */
  void SelectIconSet(int set);
  /** The first `length` bits, lowest first, for patterned lines and sectors: set bits in the line's
   *  colour, clear ones in slot 17. One pattern runs on over following segments. When its first
   *  `length` bits are all clear but others are not, all 32 count. */
  void SetFillPattern(std::uint32_t bits, int length);
  /** An icon of the current set as pattern of areas (kBoxPattern, patterned contours). */
  void SetPatternBitmap(int icon);
  /** Width of the wide line styles, 1 to 400. */
  void SetLineScale(int width);
  /** From dot to dot of dotted lines: 4 n pixels. */
  void SetLineExtent(int n);
  /** Keep and bring back font, pattern, clip and colours, up to 10 deep. */
  void PushState();
  void PopState();

  // ---- lines and shapes

  /** One pixel in slot 0. */
  void SetPixel(int x, int y);
  /** A line of a tLineStyle. A `width` above 1 takes the place of the style's own. */
  void DrawLine(int x1, int y1, int x2, int y2, int style = kLine1, int width = 0);
  void DrawLine(tScreenPoint from, tScreenPoint to, int style = kLine1, int width = 0) {
    DrawLine(from.x, from.y, to.x, to.y, style, width);
  }
  void DrawHLine(int x1, int y, int x2);
  void DrawVLine(int x, int y1, int y2);
  /** A box of a tBoxStyle. `transparency` is the part of the ground that shines through the fill,
   * in sixty-fourths: 0 covers it. */
  void DrawBox(int x1, int y1, int x2, int y2, int style = kBoxFilled, int transparency = 0);
  void DrawBox(const tRect& r, int style = kBoxFilled, int transparency = 0) {
    DrawBox(r.left, r.top, r.right, r.bottom, style, transparency);
  }
  /** Styles: tCircleStyle. */
  void DrawCircle(int x, int y, int radius, int style = kCircle1) {
    DrawEllipse(x, y, radius, radius, style);
  }
  void DrawEllipse(int x, int y, int radiusX, int radiusY, int style = kCircle1);
  /** From the first point clockwise to the second, about a centre; the first gives the radius. With
   *  a line style 4 to 7 in the pattern of SetFillPattern. */
  void DrawArc(int x, int y, int x1, int y1, int x2, int y2, int style = kLine1);
  /** Three points turned clockwise by whole degrees and then moved to the anchor. Styles:
   *  tTriangleStyle. */
  void FillTriangle(std::span<const tScreenPoint, 3> points, int style = kTriangleFilled,
                    int degrees = 0, tScreenPoint anchor = {});
  /** The part of a ring between two angles, clockwise, in slot 5. Angles are whole degrees, 0 at
   * the top. Equal angles (a full turn apart too) give one line outwards. */
  void FillRingSector(int x, int y, int innerRadius, int outerRadius, int from, int to);
  /** The same in the pattern of SetFillPattern with slots 5 and 17, angles counted from the right,
   *  and only what lies inside a circle. */
  void FillSector(int x, int y, int innerRadius, int outerRadius, int from, int to,
                  tScreenPoint clipCentre, int clipRadius);

  /** An area of any number of contours, filled by the even-odd rule over all of them. The contours
   *  outlast other drawing up to the fill; neighbours that share an edge neither overlap nor leave
   * a gap. */
  void BeginPolygon();
  /** Mode 0 fills in slot 5, 1 with the pattern picture. The last contour's mode counts. */
  void BeginContour(int fillMode = 0);
  void AddPolygonPoint(int x, int y);
  /** Back to the contour's first point. */
  void ClosePolygon();
  void FillPolygon();

  // ---- texts

  /** Text in slot 1. Flags: tTextFlag. A line feed begins a new line. Degrees turn it
   *  anticlockwise about its point. */
  void DrawText(int x, int y, const tString& text, int flags = kTextPlain, int degrees = 0);
  void DrawText(tScreenPoint at, const tString& text, int flags = kTextPlain, int degrees = 0) {
    DrawText(at.x, at.y, text, flags, degrees);
  }
  /** One line of text of which `count` characters from `first` on stand out: slot 10 on a box in
   *  slot 11, which is higher than the line by the two paddings. */
  void DrawTextHighlight(tScreenPoint at, int first, int count, const tString& text, int flags,
                         int paddingAbove = 0, int paddingBelow = 0);

  // ---- pictures

  /** An icon of the current set; numbers from 10000 on go through its aliases, 20000 is none. With
   *  `useHotSpot` the icon's hot spot lies on the point, else its top left corner. Outlined: rimmed
   *  by 1 pixel in slot 16. */
  void DrawIcon(int x, int y, int icon, bool useHotSpot = false, bool outlined = false);
  void DrawIcon(tScreenPoint at, int icon, bool useHotSpot = false, bool outlined = false) {
    DrawIcon(at.x, at.y, icon, useHotSpot, outlined);
  }
  /** Keyed leaves out the pixels of value 255. Alpha: sixty-fourths of the ground that shine
   *  through. */
  void DrawPixmap(int x, int y, const tPixmap& picture, bool keyed = false, int alpha = 0);
  /** A part of a picture stretched over a part of the surface, by nearest pixels; 255 is left out.
   *  A surface may be stretched or shrunk onto itself from the same upper left corner. */
  void DrawPixmapScaled(const tRect& to, const tRect& from, const tPixmap& picture);
  /** Copies a part of another surface (or of this one). Keyed: pixels of value 255 are left out,
   * 254 and 253 become the colours of slots 0 and 5. What the source does not cover is filled in
   * slot 5; `from` may lie outside it. */
  void DrawSurface(tScreenPoint to, const tSharedHandle& source, tScreenPoint from, tSize size,
                   bool keyed = false);
  /** Melts what a region shows into soft colours, in which no text can be read. */
  void Blur(const tRect& region);
  /** Moves what a region shows by (dx, dy); the uncovered strip is filled in slot 5. */
  void Scroll(const tRect& region, int dx, int dy);
  /** One row from x1 to x3 in slot 5 with a bar of the length x2 - x1 in slot 0 in its middle. */
  void DrawCenteredBarLine(int x1, int y, int x2, int x3);
  /** A ring of echoes about a centre. The map of width x height bytes is the quarter to the upper
   *  right, its lower left corner at the centre; it gives for each pixel its sample, 255 none. The
   *  other quarters mirror it clockwise with last / 2 - i, last / 2 + i and last - i. Samples are
   *  palette indexes. */
  void DrawRing(int x, int y, std::span<const std::uint8_t> quarterMap, int width, int height,
                std::span<const std::uint8_t> samples, int last);

  /** Shows the surface, which has the size of the screen, as the next frame. For any task. */
  void PresentToScreen();

 protected:
  tDrawState* State() const { return state; }

 private:
  tSharedHandle surface;
  tDrawState* state = nullptr;
};
