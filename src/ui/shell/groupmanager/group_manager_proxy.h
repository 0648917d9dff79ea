#pragma once

#include "core/geo/screen_point.h"
#include "core/text/language.h"
#include "core/text/string.h"
#include "ui/toolkit/page_names.h"
#include "ui/toolkit/shell.h"

struct tDeviceDataIdent;

/** How everybody reaches the GroupManager, from any task. Calls only send the wish; it is carried
 *  out on the GroupManager's task in the order of the calls. What windows need for themselves
 *  stands in tShell (ui/toolkit/shell.h), which this is: Shell().OpenWindow(key). */
class tGroupManagerProxy : public tShell {
 public:
  /** The start-up: pages are read from the store and built again. */
  void Start() const;
  void PowerOff() const;

  void SelectModeGroup(int mode, int group) const;
  void SelectModeGroup(tPages pages) const { SelectModeGroup(ModeOf(pages), GroupOf(pages)); }
  void SelectNextWindow() const;
  /** The page in front builds its menu again. */
  void Refresh() const;
  /** Lets the user pick the page that has the keys. */
  void BeginWindowSelection() const;
  /** Lets him pick a page that shows a value, beginning with the one at a place, and then the
   *  value. */
  void BeginWindowSelectionAt(tScreenPoint at) const;

  void OpenWindowWithData(const tWindowKey& key, const tDeviceDataIdent& item) const;
  void CloseAllPopups() const;
  /** The same, but what was entered in them counts, as far as it will do. */
  void FinishAllPopups() const;
  /** Inactive popups are not drawn and get no keys. */
  void SetPopupActive(const tWindowKey& key, bool active) const;
  /** The same for all popups that are open: the user works on the page under them for a while. */
  void SetPopupsInputEnabled(bool on) const;
  /** EXIT does nothing for a moment: what it was meant for may have changed just now. Whoever has changed
   *  that himself may go on closing dialogs. */
  void HoldExit(bool alsoInDialogs = true) const;
  /** As if a key did it: the codes of tWindowCode. */
  void HandleKeyEvent(int code) const;
  /** For a screen that tests the keys: each zoom key counts at once, and both together are nothing
   *  special. */
  void SetKeyTestMode(bool on) const;

  /** A bar in the corner, for the work that asked first. */
  void ShowProgress(const tString& work, int percent) const;
  void HideProgress(const tString& work) const;

  // Settings that the shell itself goes by (shell_settings.h).
  void SetLanguage(tLanguage language) const;
  void SetPopupHelp(bool on) const;
  void SetSkinFile(const tString& path) const;

  // ---- tShell
  void RequestRedraw(tRedraw how) override;
  void RequestRedraw(const tWindow& window, tRedraw how) override;
  void NotifyDisplaySettingsChanged() override;
  void OpenPopup(const tWindowHandle& window) override;
  void OpenWindow(const tWindowKey& key) override;
  void ClosePopup(const tWindow& window) override;
  void CloseWindow(const tWindowKey& key) override;
  void SetKeyRepeat(const tWindow& window, int deviceKey, int periodMs) override;
  void EnableKeyRepeat(const tWindow& window, bool on) override;
  void Beep() override;
  void PushMenu(int menu) override;
  void CloseAllMenus() override;
  void AddPageMenuItem(const tWindowKey& item, int order) override;
  bool IsSplitPage(const tWindow& page) override;
  bool MoveSplit(const tWindow& page, int dx, int dy) override;
};

/** The service's row of the task table. */
void GroupManagerMain();
