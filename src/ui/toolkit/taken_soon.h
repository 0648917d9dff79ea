#pragma once

#include <utility>

#include "ui/toolkit/window.h"
#include "ui/toolkit/window_code.h"

/** A dialog whose entries count some seconds after the last key, and not only when it closes: the
 *  user believes what stands there. Not at once, as he may have slipped. TakeEntries is called each
 *  time, and must not do anything twice. */
template <class tDialog>
class tTakenSoon : public tDialog {
 public:
  using tDialog::tDialog;

  void OnControlChanged(int) override { hasNews = true; }

  void HandleKey(int code) override {
    tDialog::HandleKey(code);
    if (hasNews && code >= kUpKey && code <= kLastKey) this->StartTimer(kAfterLastKeyMs);
  }

  void OnTimer(int) override {
    // Half a number is none. The key that ends the edit begins the wait anew.
    if (this->IsEditing() || !std::exchange(hasNews, false)) return;
    this->TakeEntries();
  }

 private:
  static constexpr int kAfterLastKeyMs = 5000;
  bool hasNews = false;
};
