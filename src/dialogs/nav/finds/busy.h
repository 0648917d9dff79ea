#pragma once

#include <functional>

#include "ui/toolkit/message_box.h"

/** "Working...", over a screen that waits for a search. The box and its owner hold each other: the
 *  owner closes it in OnHide at the latest. */
class tBusyBox {
 public:
  /** `onLeft` runs when the user does not wait. */
  void Show(tWindow& owner, const tString& text, std::function<void()> onLeft = {});
  /** Only this box, whatever has come up over it since. */
  void Close();

 private:
  tRef<tMessageBox> box;
};

/** "(Busy)" in the lower left corner, for a screen that can be used while it waits. */
void DrawBusyMark(const tWindow& window);
