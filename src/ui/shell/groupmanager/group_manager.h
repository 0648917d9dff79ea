#pragma once

#include <deque>

#include "core/text/language.h"
#include "kernel/mailbox.h"
#include "ui/shell/groupmanager/key_router.h"
#include "ui/shell/groupmanager/page_group.h"
#include "ui/shell/groupmanager/popup_stack.h"
#include "ui/shell/groupmanager/progress_overlay.h"
#include "ui/shell/groupmanager/redraw_plan.h"
#include "ui/shell/groupmanager/shell_timers.h"
#include "ui/shell/groupmanager/window_picker.h"
#include "ui/toolkit/page_names.h"

/** The task that owns the screen: which pages are shown, which popups lie over them, who gets the
 *  keys, and when a new picture is made. Everything here runs on that task, one request after the
 *  other and without locks; others ask through tGroupManagerProxy or tShell.
 *
 *  Keys and timers wait in a queue of their own: what a window asked for in answer to one key is
 *  done before the next key is looked at. */
class tGroupManager {
  tMailbox mailbox;  // first: others need its address

 public:
  tGroupManager();
  const tMailAddress& Address() const { return mailbox.Address(); }
  /** Handles mail for ever. */
  void Run();

  // ---- start and end (start_up.cpp, power_off.cpp)
  void Start();
  void PowerOff();
  /** Forgets all that the user has stored, and ends. */
  void EraseUnit();
  bool IsInFactoryTest() const;

  // ---- pages (pages.cpp, page_edges.cpp)
  /** False, with the pages as they were, when the group has none. */
  bool SelectModeGroup(int mode, int group);
  bool SelectModeGroup(tPages pages) { return SelectModeGroup(ModeOf(pages), GroupOf(pages)); }
  void SelectNextWindow();
  /** Has the selected page build its menu. */
  void Refresh();
  void SetLanguage(tLanguage to);
  /** Moves the edge between a page and its neighbours. */
  void MoveSplit(const tWindow& page, int dx, int dy);

  // ---- popups (popups.cpp)
  void OpenWindow(const tWindowKey& key, const tDeviceDataIdent& item = {});
  void OpenPopup(const tWindowHandle& window);
  void CloseWindow(const tWindowKey& key);
  void ClosePopup(const tWindow& window);
  void CloseAllPopups();
  /** The same, but what was entered in them counts, as far as it will do. */
  void FinishAllPopups();
  /** All popups but steering overlays and an alarm, which only the user may take away. */
  void CloseDialogs();
  /** Takes away notices that would go by themselves, when a key is for what lies under them. */
  void ClosePassingNotices(int keyCode);
  void SetPopupActive(const tWindowKey& key, bool active);
  void SetPopupsInputEnabled(bool on);

  // ---- keys
  /** The window that takes a key event; null when there is none. */
  tWindowRecord* TargetOf(int code);
  void Deliver(int code);
  /** The same, but the arrows may be the window picker's. */
  void Route(int code);
  /** The window to which Route would give a key event; null for the picker and for nobody. */
  tRef<tWindow> ReceiverOf(int code);
  tWindowRecord* Find(const tWindow& window);
  bool HasPopupHelp() const { return popupHelp; }
  void SetPopupHelp(bool on) { popupHelp = on; }
  /** Zoom keys are handed on at once, without waiting for the other. */
  bool IsKeyTestMode() const { return keyTestMode; }
  void SetKeyTestMode(bool on) { keyTestMode = on; }

  // ---- the picture (composition.cpp)
  void RequestRedraw(tRedraw how);
  void RequestRedraw(const tWindow& window, tRedraw how);
  void DisplaySettingsChanged();

  tShellTimers timers{mailbox.Address()};
  tPageGroup pages;
  tPopupStack popups;
  tWindowPicker picker{*this};
  tProgressOverlay progress;

 private:
  void Handle(const tRef<tMessage>& message);
  void HandleWaiting(tMessage& message);
  /** False when nothing is left to do. */
  bool IdleStep();

  void OnComponent(tComponent component);
  void TellShownGroup();

  void LoadSettings();
  void StartFactoryTest();

  void OpenPages();
  void ShowAnyPages();
  void AddPopup(tWindowRecord popup);
  void OnPopupGone(const tWindowRecord& popup);

  void CreateScreen();
  void Compose();
  void DrawWindows();
  void DrawPages(const tWindowRecord* lowestPopup, int frontCode);

  std::deque<tRef<tMessage>> waiting;
  tKeyRouter keys{*this};
  tRedrawPlan redraw{timers};
  tRef<tCanvas> canvas;
  bool settingsChanged = false;
  bool started = false;
  bool popupHelp = true;
  tLanguage appliedLanguage = tLanguage::English;
  bool litBeforeAlarm = false;
  bool keyTestMode = false;
};
