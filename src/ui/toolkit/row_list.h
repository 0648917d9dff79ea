#pragma once

#include "ui/toolkit/control.h"

/** What all lists do: a window of rows over any number of items, a selection and a scroll bar.
 * Items are drawn only while they are seen, so the length of a list costs nothing.
 *
 *  A list is worked in its edit mode, where Up and Down move the selection. The window enters it as
 *  soon as the focus comes to the list, and the arrows leave it again at both ends; ENT enters it,
 *  too, and EXIT leaves it. Left and Right turn whole pages, or move sideways what is wider than
 * the list. */
class tRowList : public tControl {
 public:
  using tControl::tControl;
  bool TakesFocus() const override { return IsEnterable(); }
  bool IsLive() const override { return true; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  int Count() const { return count; }
  /** -1 for none. */
  int Selection() const { return selected; }
  /** An item that does not exist selects none. `centred` brings it into the middle of the list. */
  void SetSelection(int item, bool centred = false);
  int TopRow() const { return top; }
  /** As far as the last page stays full. */
  void SetTopRow(int row);
  int VisibleRows() const;

  /** May be entered at all: off for lists that only show. */
  void SetEnterable(bool on) { enterable = on; }
  bool IsEnterable() const { return enterable && count > 0; }
  /** ENT on a row chooses it (tWindow::OnItemChosen); otherwise ENT ends the edit. */
  void SetChoosable(bool on) { choosable = on; }
  void ShowScrollBar(bool on) { hasScrollBar = on; }
  void EnableHorizontalScroll(bool on) { scrollsSideways = on; }
  void SetRowHeight(int pixels);
  /** Several items side by side, which all four arrows move over. */
  void SetItemsPerRow(int n);
  /** For a list of which only a part of the rows is there: how many there are in all, and the place
   *  of the first row among them. 0 counts the rows themselves. */
  void SetScrollRange(int first, int all);

  static constexpr int kScrollBarWidth = 24;

 protected:
  /** Items came or went; the selection stays where it can. */
  void SetCount(int items);
  virtual bool IsItemEnabled(int) const { return true; }
  /** The ground is drawn; the flags (tTextFlag) say how the item stands on it. */
  virtual void DrawItem(tCanvas& canvas, int item, const tRect& at, int textFlags) = 0;
  virtual int HeaderHeight() const { return 0; }
  virtual void DrawHeader(tCanvas&, const tRect&) {}
  virtual bool ScrollSideways(int /*direction*/) { return false; }
  tRect Rows() const;
  /** The room for items side by side: the same with and without a scroll bar. */
  int GridWidth() const { return place.Width() - kScrollBarWidth - 4; }
  void OnResize() override { SetTopRow(top); }
  tSize LabelRoom() const override;

 private:
  void KeepInSight();
  int RowCount() const;

  int count = 0;
  int selected = -1;
  int top = 0;
  int rowHeight = 22;
  int itemsPerRow = 1;
  int rangeFirst = 0, rangeAll = 0;
  bool enterable = true;
  bool choosable = false;
  bool hasScrollBar = true;
  bool scrollsSideways = true;
};
