#pragma once

#include <vector>

#include "ui/toolkit/window.h"
#include "ui/toolkit/window_handle.h"

/** An open menu: a column of rows, each a window of its own that acts on the keys it is handed. A
 *  menu that is longer than the screen scrolls. */
class tMenuWindow : public tWindow {
 public:
  explicit tMenuWindow(const tWindowOrder& order);

  void RegisterKeyRepeat() override;
  void OnUp(bool pressed) override;
  void OnDown(bool pressed) override;
  void OnLeft(bool pressed) override;
  void OnRight(bool pressed) override;
  void OnEnt(bool pressed) override;
  void OnExit(bool pressed) override;
  void OnPages(bool pressed) override;
  void OnMenu(bool pressed) override;
  void OnDataChanged() override;
  void OnHide() override;
  void Open() override;
  void Draw() override;

 private:
  void Build(int menu);
  void AddRow(const tWindowKey& key, const tDeviceDataIdent& item);
  void PlaceRows();
  void Move(int by);
  void Tell(int code);

  std::vector<tWindowHandle> rows;
  int serial;
  int top = 0;  // where the menu would like to begin
  int selected = 0;
  int firstShown = 0;
  tString hint;
  bool hasOwnHint = false;
  bool moved = false;
};
