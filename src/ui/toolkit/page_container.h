#pragma once

#include <vector>

#include "ui/toolkit/window.h"

/** A dialog that holds others as its pages and lets the user turn them over. Each page is a window
 *  like any other (the same class may open by itself), is drawn inside the container and gets the
 *  keys. The strip of titles on top has the focus first: Left and Right turn the pages, Down or ENT
 *  goes into one, Up from its first control or EXIT comes back. */
class tPageContainer : public tWindow {
 public:
  using tWindow::tWindow;

  /** Takes a page in; its corner moves to the container's area, below. Pages are added in Open. */
  void AddPage(const tRef<tWindow>& page);
  void SelectPage(int index);
  int SelectedPage() const { return selected; }
  const std::vector<tRef<tWindow>>& Pages() const { return pages; }

  void Close() override;
  void OnUp(bool pressed) override;
  void OnDown(bool pressed) override;
  void OnLeft(bool pressed) override;
  void OnRight(bool pressed) override;
  void OnEnt(bool pressed) override;
  void OnExit(bool pressed) override;
  void OnWpt(bool pressed) override;
  void OnZoomIn(bool pressed) override;
  void OnZoomOut(bool pressed) override;
  void OnHide() override;
  void Refresh() override;
  void Draw() override;

 protected:
  /** Where the pages lie. */
  virtual tRect Area() const { return Place(); }

 private:
  tWindow* Page() const;

  std::vector<tRef<tWindow>> pages;
  int selected = 0;
  bool inPage = false;
};
