#pragma once

#include "ui/toolkit/message_box.h"

/** Tells that the card just inserted holds nothing that the unit can read. It goes with the card,
 *  or with EXIT: nobody asked for it, so another key may only have come too late. */
class tCardErrorNotice : public tMessageBox {
 public:
  explicit tCardErrorNotice(const tWindowOrder& order);
  void HandleKey(int code) override { tWindow::HandleKey(code); }
};
