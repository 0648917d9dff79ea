#pragma once

#include "ui/shell/modes/mode_server.h"
#include "ui/toolkit/key_sequence.h"
#include "ui/toolkit/window.h"

/** What the PAGES key opens: the page modes as tabs over the list of the chosen mode's groups. Each
 *  move shows the pages at once, behind the selector. */
class tPagesSelector : public tWindow {
 public:
  explicit tPagesSelector(const tWindowOrder& order);

  void OnUp(bool pressed) override;
  void OnDown(bool pressed) override;
  void OnLeft(bool pressed) override;
  void OnRight(bool pressed) override;
  void OnEnt(bool pressed) override;
  void OnExit(bool pressed) override;
  void OnPages(bool pressed) override;
  void OnZoomIn(bool pressed) override;
  void OnZoomOut(bool pressed) override;
  void OnWpt(bool pressed) override;
  void Open() override;
  void Draw() override;

 private:
  const tModeEntry* Mode() const;
  const tGroupEntry* Group() const;
  void Resize();
  void StepMode(int by);
  void StepGroup(int by);
  void ShowPages() const;
  void Unlock(int key, bool pressed);
  /** Where the chosen one stands, which is open towards the list. */
  tRect DrawTabs();
  void DrawGroups();

  // The chosen ones, by their numbers in the page layouts: the registry may change meanwhile.
  int mode = -1;
  int group = -1;
  /** For technicians: these keys open the sonar's inner values. */
  static constexpr int kUnlockKeys[] = {kWptKey, kZoomInKey, kZoomOutKey};
  tKeySequence unlock{kUnlockKeys};
};
