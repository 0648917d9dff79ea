#pragma once

#include <functional>
#include <memory>

#include "graphics/rect.h"
#include "userdata/data_ident.h"

class tWindow;
struct tShownOverlays;

/** The data boxes of one page: the figures, dials and bars that the user has laid over it. A page
 *  holds one as a member and calls it from three of its slots; the rest happens here (which boxes
 *  the page has in this group of pages, their sources, places and keeping).
 *
 *      class tFlasherPage : public tWindow {
 *        void OnDataChanged() override { boxes.Reload(); }
 *        void BuildPageMenu() override { boxes.AddToPageMenu(209); }
 *        void Draw() override {
 *          ...
 *          boxes.Draw(Content());  // last: they lie on top
 *        }
 *        tDataBoxes boxes{*this};
 *      };
 *
 *  Figures are read while they are drawn, so they are as fresh as the page; stale ones blink with
 *  kBlinkEvent. Call it under the page's lock, and hold no other. */
class tDataBoxes {
 public:
  using tFilter = std::function<bool(const tDataIdent&)>;

  explicit tDataBoxes(tWindow& page);
  ~tDataBoxes();

  /** Takes the boxes, the units and the formats as they are stored now. */
  void Reload();
  /** Adds "Overlay Data" to the page's menu, where it edits these boxes. */
  void AddToPageMenu(int order);

  /** Boxes that the user has not placed fill columns from so many corners of the area: top left,
   *  top right, bottom left, bottom right. Clip and colours of the canvas stay as they were. */
  void Draw(const tRect& area, int corners = 1);
  /** For a page of several panels: those of the boxes that belong into this one. */
  void DrawSome(const tRect& area, const tFilter& belongsHere);

  /** A dial or a slider was among those drawn last. */
  bool HasGauges() const;

 private:
  void Draw(const tRect& area, int corners, const tFilter& belongsHere);

  tWindow& page;
  const std::shared_ptr<tShownOverlays> shown;
};
