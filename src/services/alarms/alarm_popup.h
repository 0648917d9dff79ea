#pragma once

#include "graphics/skin_image.h"
#include "ui/toolkit/window.h"

/** Shows the alarm on top until EXIT says that the user has seen it. The alarm manager opens a new one
 *  whenever another alarm gets there. */
class tAlarmPopup : public tWindow {
 public:
  explicit tAlarmPopup(const tWindowOrder& order);

  void Open() override;
  void Draw() override;
  void OnEnt(bool) override {}
  void OnExit(bool pressed) override;
  void RegisterKeyRepeat() override {}

 private:
  void Centre(tSize size);
  void ArrangeText(const tString& wanted);

  int alarm = 0;
  tString text;  // in its lines
  int font = 0;
  tSkinImage picture;
};
