#pragma once

#include "ui/toolkit/window.h"

/** "Software Update", in whichever direction: the whole screen with a bar on it. The user can't
 *  leave it, and keys only beep. */
class tUpdateScreen : public tWindow {
 public:
  explicit tUpdateScreen(const tWindowOrder& order);
  explicit tUpdateScreen(const tRef<tWindow>& opener);

  void BuildControls() override;
  void HandleKey(int code) override;

 protected:
  void ShowBar(bool on);
  /** "A software update is in progress..." */
  void ShowNoticeLine(bool on);
  void SetPercent(int percent);
};
