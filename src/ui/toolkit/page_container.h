#pragma once

#include <vector>

#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"

/** A dialog that holds others as its pages and lets the user turn them over. Each page is a window
 *  like any other (the same class may open by itself), made with the container as its parent; it is
 *  drawn inside and gets the keys. The strip of titles on top has the focus first: Left and Right
 *  turn the pages, Down or ENT goes into one, Up from its first control comes back. EXIT closes the
 *  container as it would close the page.
 *
 *      AddWindow(kNetworkAlarmsDialog, [](const tWindowOrder& order) {
 *        const auto container = MakeRef<tPageContainer>(order, tSize{});  // as large as its pages
 *        container->AddPage(MakeRef<tAlarmsPage>(container));
 *        container->AddPage(MakeRef<tAlarmStatusPage>(container));
 *        return container;
 *      });
 */
class tPageContainer : public tWindow {
 public:
  using tWindow::tWindow;

  void AddPage(const tRef<tWindow>& page);
  void SelectPage(int index);
  int SelectedPage() const { return selected; }
  std::span<const tRef<tWindow>> Pages() const override { return pages; }

  void OnLastHandle() override;
  void OnUp(bool pressed) override;
  void OnDown(bool pressed) override;
  void OnLeft(bool pressed) override;
  void OnRight(bool pressed) override;
  void OnEnt(bool pressed) override;
  void OnExit(bool pressed) override;
  void OnWpt(bool pressed) override;
  void OnZoomIn(bool pressed) override;
  void OnZoomOut(bool pressed) override;
  void Refresh() override;
  void Draw() override;

 protected:
  /** Where the pages lie. */
  virtual tRect Area() const { return Place(); }
  /** The strip has the focus, not a control of the container's own. */
  virtual bool IsInStrip() const { return true; }
  bool OnPageLeft(tKey arrow) override;
  void Rearm() override;

 private:
  tWindow* Page() const;
  tWindow* TurnToFaulty() override;
  void Turn(int by, bool pressed);
  void Enter();
  void GrowTo(tSize page);
  void DrawStrip();

  std::vector<tRef<tWindow>> pages;
  int selected = 0;
  bool inPage = false;
};
