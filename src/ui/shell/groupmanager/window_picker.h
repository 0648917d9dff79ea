#pragma once

#include "core/geo/screen_point.h"
#include "ui/toolkit/window_code.h"

class tGroupManager;
struct tWindowRecord;

/** Lets the user point at one of several pages with the arrows. The page he stands on blinks. */
class tWindowPicker {
 public:
  explicit tWindowPicker(tGroupManager& shell) : shell(shell) {}

  /** The page he picks has the keys from then on. */
  void PickPage();
  /** He picks a page that shows a value of his choice, beginning with the one at a place, and is
   *  then asked for the value. */
  void PickDataPage(tScreenPoint from);

  bool IsOn() const { return on; }
  /** False while a dialog or an alarm lies over the pages. */
  bool HasKeys() const;
  void OnKey(int code);
  void OnBlink();
  /** How the selected page is drawn. */
  int ShowCode() const { return blink ? kShowPicked : kShowPickedOff; }

 private:
  bool MayBePicked(const tWindowRecord& page) const;
  void Begin();
  void Move(int dx, int dy);
  void Accept();
  void GiveUp();
  void End();

  tGroupManager& shell;
  bool on = false;
  bool forData = false;
  bool blink = false;
  int selectedBefore = -1;
};
