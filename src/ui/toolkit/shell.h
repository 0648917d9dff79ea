#pragma once

#include "ui/toolkit/window_handle.h"
#include "userdata/window_key.h"

/** How soon a change must be seen. */
enum class tRedraw : int {
  Lazy = 0,  // with the next picture, 200 ms at the latest
  Soon = 1,  // before the next key, unless keys are waiting
  Now = 2,   // at once
};

/** What windows ask of the shell around them. The shell fills it at start-up with SetShell; until
 *  then, and in tests that need none, nothing happens.
 *
 *  Each call only sends the wish: it is carried out on the shell's own task, after the caller's key
 *  or event is done, in the order of the calls. So a window may close itself, open the next one and
 *  go on working. */
class tShell {
 public:
  virtual ~tShell() = default;

  // ---- the screen
  virtual void RequestRedraw(tRedraw) {}
  /** For one window's sake: the topmost popup is served at once. */
  virtual void RequestRedraw(const tWindow&, tRedraw how) { RequestRedraw(how); }
  /** Settings changed that many windows show: all get kDataChanged. */
  virtual void NotifyDisplaySettingsChanged() {}

  // ---- popups
  /** Lays a registered window over the others and opens it. */
  virtual void OpenPopup(const tWindowHandle&) {}
  /** Has the window factory build a popup. */
  virtual void OpenWindow(const tWindowKey&) {}
  /** Takes away this very window, whatever else has its key. */
  virtual void ClosePopup(const tWindow&) {}
  /** Takes away the topmost popup with a key. */
  virtual void CloseWindow(const tWindowKey&) {}

  // ---- keys
  /** Repeats a held key of the device (host/device_key.h) while this window has the keys. 0 ms
   * stops it. */
  virtual void SetKeyRepeat(const tWindow&, int /*deviceKey*/, int /*periodMs*/) {}
  /** Hands every key press to the window at once, also while others are held. */
  virtual void EnableKeyRepeat(const tWindow&, bool) {}
  virtual void Beep() {}

  // ---- menus
  virtual void PushMenu(int /*menu*/) {}
  virtual void CloseAllMenus() {}
  /** An entry of the selected page's own menu, which is sorted by `order`. */
  virtual void AddPageMenuItem(const tWindowKey&, int /*order*/) {}

  // ---- split pages
  /** True for a page beside which others stand, so that its edges can be moved. */
  virtual bool IsSplitPage(const tWindow&) { return false; }
  /** Moves the edge between the pages; false when it can go no further. */
  virtual bool MoveSplit(const tWindow&, int /*dx*/, int /*dy*/) { return false; }
};

tShell& Shell();
/** Null puts the quiet one back. Before the tasks start, or in tests. */
void SetShell(tShell* shell);
