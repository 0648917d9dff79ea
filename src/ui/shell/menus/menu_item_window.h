#pragma once

#include <functional>

#include "ui/shell/menus/menu_item.h"
#include "ui/toolkit/check_box.h"
#include "ui/toolkit/window.h"

/** A row of an open menu. It draws itself and does what its item says. */
class tMenuItemWindow : public tWindow {
 public:
  explicit tMenuItemWindow(const tWindowOrder& order);

  // ---- for actions

  void OpenDialog(const tWindowKey& key);
  /** "Warning", with Yes and No. */
  void AskFirst(const tString& question, std::function<void()> onYes);
  void ShowError(const tString& text);
  /** Closes by itself; 0 stays until the user presses a key. */
  void Tell(const tString& title, const tString& text, int closeAfterMs = 0);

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
