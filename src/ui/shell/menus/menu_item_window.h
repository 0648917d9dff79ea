#pragma once

#include "ui/shell/menus/menu_item.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/window.h"

/** A row of an open menu. It draws itself and does what its item says. */
class tMenuItemWindow : public tWindow {
 public:
  explicit tMenuItemWindow(const tWindowOrder& order);

  void OpenDialog(const tWindowKey& key);  // for actions

  // ---- tWindow
  void OnLeft(bool pressed) override;
  void OnRight(bool pressed) override;
  void OnEnt(bool pressed) override;
  void OnDataChanged() override;
  void RegisterKeyRepeat() override {}
  void OnTimer(int event) override;
  void Draw() override;

 private:
  void Choose();
  void Act();

  const tMenuItem* const item;
  tRef<tCheckBox> check;
  bool greyed = false;
};
