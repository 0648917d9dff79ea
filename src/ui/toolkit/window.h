#pragma once

#include <cassert>
#include <span>
#include <vector>

#include "core/geo/screen_point.h"
#include "core/text/string.h"
#include "graphics/icon_set.h"
#include "kernel/mutex.h"
#include "ui/toolkit/control.h"
#include "ui/toolkit/control_template.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_code.h"
#include "ui/toolkit/window_order.h"

struct tNotice;

/** Everything that has a place of its own on the screen: pages, dialogs, popups, menus and their
 *  rows. A screen derives from it, describes its controls in a table, and says what happens:
 *
 *      class tVolumeScreen : public tWindow {
 *       public:
 *        explicit tVolumeScreen(const tWindowOrder& order) : tWindow(order, tSize{337, 130}) {}
 *        void BuildControls() override { CreateControls(kControls); }  // control_template.h
 *        void OnDataChanged() override {
 *          Control<tSlider>(kVolume).SetValue(kAudioSettings.Load().volume);
 *        }
 *        void OnControlChanged(int id) override { ... }
 *      };
 *      AddWindow<tVolumeScreen>(kSoundsDialog);  // at start-up; window_factory.h
 *
 *  LIFE. A window is made by the window factory, or by another window (popup.h). Registered and
 *  shown, it gets kOpenWindow: BuildControls, Open, RegisterKeyRepeat, then Refresh, which runs
 *  OnDataChanged. Keys, events and drawing follow in any order. Close() asks the shell to take it
 *  away. When the shell lets its handle go, OnHide runs, and from then on nothing more is told to
 *  the window. The object itself lives as long as anybody holds a reference: children hold their
 *  parent, boxes their owner. So a window may close itself first and then open the next one or ask
 *  a question, and code after Close() still runs on a living object.
 *
 *  WHAT THE USER ENTERED applies as he enters it, or is taken when the window closes, in whatever
 *  way: by TakeEntries, which runs once, also when the unit is switched off. Complaint may say first
 *  that it will not do.
 *
 *  A FULL HEAP. When a control cannot be made, CreateControls and AddControl do not return: the
 *  window closes and ends there, and neither Open nor TakeEntries runs. A page, which cannot close,
 *  stays blank. So controls are made in slots, never in a constructor.
 *
 *  TASKS AND THE LOCK. Keys and drawing come from the shell's task, events (OnTimer) from whichever
 *  task posts them, background work from the WindowCalculation task. All of them hold the window's
 *  lock while they call. A window shares its lock with its parent and so with the whole family of
 *  dialogs that grew out of one page: inside any slot, the members and methods of parent and
 *  children may be used directly. Who comes from elsewhere (the callback of a service) takes
 *  Mutex() first. The lock is recursive and is taken before all others; see tLockRank. Nobody waits
 *  for an answer of the shell's task while holding it.
 *
 *  AN EVENT AND A CLOSE AT ONCE: whoever delivers an event holds a reference, so the window stays
 *  whole until the slot has returned; one that has ended in the meantime ignores it.
 *
 *  KEYS. Each key has a slot that is called with pressed = true when the key goes down and at every
 *  repeat, and with false when it goes up. Screens may call the slots themselves: OnDown(true),
 *  OnDown(false) moves the focus like the key. The standard slots move the focus with the arrows,
 *  or hand the keys to the control that is being edited; ENT works the focused control, EXIT gives
 *  up an edit or closes the window. What nobody wants beeps. */
class tWindow : public tSharedObject {
 public:
  static constexpr int kNoControl = -1;

  /** A page, which fills the place it is given. */
  explicit tWindow(const tWindowOrder& order);
  /** A dialog in the middle of the screen, or at a place of its own. */
  tWindow(const tWindowOrder& order, tSize size);
  tWindow(const tWindowOrder& order, const tRect& place);
  /** One that another window makes: it takes over canvas and lock. */
  tWindow(const tRef<tWindow>& parent, const tWindowKey& key, tSize size);
  tWindow(const tRef<tWindow>& parent, const tWindowKey& key, const tRect& place);
  ~tWindow() override;

  // ---- for the shell and the services

  /** Tells the window something (tWindowCode) under its lock. Nothing once it has ended. */
  void SendCode(int code);
  /** Gives an event to OnTimer when the window listens for it. True when it does, so that the
   * screen is to be drawn again. */
  bool DeliverEvent(int event);
  void OnLastHandle() override;
  tMutex& Mutex() const { return *lock; }

  const tWindowKey& Key() const { return key; }
  /** What the shell's records take over: may be selected in its group; shows a data item that can
   * be chosen; hides all that lies under it. */
  bool IsSelectable() const { return selectable; }
  bool IsConfigurable() const { return configurable; }
  bool IsOpaque() const { return opaque; }
  /** False for one that wants no place at all: a menu row that does not apply to this unit. */
  bool IsRegistrable() const { return registrable; }

  // ---- the window to its family; call under the lock

  const tRef<tWindow>& Parent() const { return parent; }
  const tRect& Place() const { return place; }
  /** Moves the controls along. They keep their sizes. */
  void SetPlace(const tRect& rect);
  tCanvas& Canvas() const { return *canvas; }
  const tString& GetTitle() const { return title; }
  void SetTitle(const tString& text) { title = text; }
  /** At the right end of the title bar, by its number in icon set 0. */
  void SetTitleIcon(int icon) { titleIcon = icon; }
  bool IsClosing() const { return closing || ended; }

  /** A control by its id, as what it is: Control<tSlider>(kVolume).SetValue(3). */
  template <class T = tControl>
  T& Control(int id) const {
    tControl& control = ControlAt(id);
    assert(dynamic_cast<T*>(&control) && "the control is of another kind");
    return static_cast<T&>(control);
  }
  /** Null when no control has the id. */
  tControl* FindControl(int id) const;
  /** Until the screen or the user chooses, the first control that can have the focus has it. One
   *  that is hidden or greyed passes it on. */
  int Focus() const { return focus; }
  /** Ends an edit that was going on elsewhere, and begins that of a list or a bar, which the arrows
   *  work at once. kNoControl takes the focus away. */
  void SetFocus(int id);
  /** The focused control is being edited. */
  bool IsEditing() const;
  /** Puts the focus on a control and starts its edit. */
  void Edit(int id);

  /** Takes what was entered. While Complaint has something to say, the user is asked whether he
   *  wants to change it, and the window stays. A page closes its whole container. */
  void Close();
  /** Closes without taking what was entered. */
  void Discard();
  void CloseLocked();
  /** Closes this window and all dialogs that led to it, and then the menus. */
  void CloseDialogChain();

  void RequestRedraw();
  void RequestFullRedraw();

  // ---- what a screen says: the slots

  virtual void HandleKey(int code);
  /** The answer to a question that this window asked: the number of the button from 1, or 0 when
   * the user left without one. */
  virtual void OnMessageBoxResult(int /*answer*/) {}
  virtual void OnUp(bool pressed);
  virtual void OnDown(bool pressed);
  virtual void OnLeft(bool pressed);
  virtual void OnRight(bool pressed);
  virtual void OnEnt(bool pressed);
  virtual void OnExit(bool pressed);
  virtual void OnPages(bool pressed);
  virtual void OnMenu(bool pressed);
  virtual void OnZoomIn(bool pressed);
  virtual void OnZoomOut(bool pressed);
  virtual void OnBothZoomKeys(bool pressed);
  virtual void OnWpt(bool pressed);
  /** A key that the cases of this family lack. */
  virtual void OnSpareKey(bool pressed);
  virtual void OnPwr(bool /*pressed*/) {}
  /** Add the page's own entries with Shell().AddPageMenuItem. */
  virtual void BuildPageMenu() {}
  /** Room for the figures in the page's lower right corner: the mark of a card that is used lies
   *  beside or above them. */
  virtual tSize FiguresInCorner() const { return {}; }
  /** Settings, units or sources changed, and on every refresh: read again what the window shows. */
  virtual void OnDataChanged() {}
  /** Which keys repeat while they are held; the arrows unless a window says otherwise. */
  virtual void RegisterKeyRepeat();
  /** The value of a control changed, also while it is being edited; and once more when an edit has
   *  ended. Radio buttons: once for each button of the group. */
  virtual void OnControlChanged(int /*id*/) {}
  /** A button was pressed, or ENT ended the edit of an entry. */
  virtual void OnControlActivated(int /*id*/) {}
  /** ENT on a row of a list that is open for choosing. */
  virtual void OnItemChosen(int /*id*/) {}
  virtual void BuildControls() {}
  virtual void Open() {}
  /** At the end of opening, and whenever something changed that many windows show. */
  virtual void Refresh();
  /** What will not do about the entries; nothing when they can be taken. */
  virtual tString Complaint() const { return {}; }
  /** The window is closing, and what was entered counts: store it, tell others. A box or a window
   *  that opens here lies where this one was. */
  virtual void TakeEntries() {}
  /** The window has left the screen for good: stop what works for it. */
  virtual void OnHide() {}
  /** The whole window. The standard one is Paint and DrawControls. */
  virtual void Draw();
  /** While hidden it draws nothing, but lives on. */
  virtual void SetHidden(bool on);
  bool IsHidden() const { return hidden; }
  virtual void OnTimer(int /*event*/) {}
  /** A step of work on the WindowCalculation task (window_calculation.h). The only slot that is
   * called without the lock: take it to read and write members, and compute between. True when
   * there is more to do. */
  virtual bool Calculate() { return false; }
  /** Frame and ground, with the title bar when there is one. */
  virtual void Paint();

 protected:
  // ---- tools for screens

  void CreateControls(std::span<const tControlTemplate> templates);
  /** One that no template describes. Drawn after those there. Without an id it takes the next. */
  int AddControl(const tRef<tControl>& control, int id = kNoControl, tNeighbours neighbours = {});
  void SetNeighbours(int id, tNeighbours neighbours);
  void SetHelp(int id, const tString& text);
  void DrawControls();

  void Beep();
  /** One sound for each press, however long the key is held. Rearm() allows the next. */
  void BeepOnce();
  virtual void Rearm() { beeped = false; }

  /** kTimerEvent after a delay, for this window alone; 0 stops it. */
  void StartTimer(int delayMs);
  /** Asks or tells the user something in a box over this window (message_box.h). */
  void Show(const tNotice& notice);

  /** An arrow head about its middle: 0 up, 90 right, 180 down, 270 left. */
  void DrawArrowMark(tScreenPoint at, int degrees, int size);
  /** The place inside frame and title bar. */
  tRect Content() const;

  /** An arrow found no way on in a page of this container; true when the container takes the focus.
   */
  virtual bool OnPageLeft(tKey) { return false; }

  // How the window was last told to draw itself.
  int ShownAs() const { return shownAs; }
  bool IsInFront() const { return shownAs == kShowInFront || shownAs == kShowHelp; }
  bool ShowsHelp() const { return shownAs == kShowHelp || shownAs == kShowHelp2; }

  /** Fill it before the window opens. The same event may stand in it twice; entries may change. */
  std::vector<int> events;
  bool hasTitleBar = true;
  bool selectable = true;
  bool configurable = false;
  bool opaque = false;
  bool registrable = true;
  bool explainsControls = true;  // shows the help of the focused control when the user hesitates
  bool exitDiscards = false;     // EXIT answers a complaint like "Cancel"

 private:
  friend class tPageContainer;

  /** A control with what the window knows about it. */
  struct tSeat {
    tRef<tControl> control;
    int id;
    tNeighbours neighbours;
    tString help;
  };

  tWindow(const tRef<tWindow>& parent, const tRef<tCanvas>& canvas, const tWindowKey& key,
          const tRect& place);
  tControl& ControlAt(int id) const;
  const tSeat* SeatOf(int id) const;
  tSeat* SeatOf(int id) {
    return const_cast<tSeat*>(static_cast<const tWindow*>(this)->SeatOf(id));
  }
  bool CanFocus(int id) const;
  /** A popup with nothing but a bar or a list: its edit and the window end together. */
  bool IsOnlyFor(const tControl& control) const;
  int FirstFocus() const;
  void SettleFocus();
  int NextFocus(tKey arrow) const;
  int Nearest(const tRect& from, tKey arrow) const;
  void OnKeyCode(int code);
  void OnArrow(tKey arrow, bool pressed);
  void OnAnswer(tAnswer answer, int id, bool pressed);
  void OnRadioButton(int id);
  void Build();
  virtual std::span<const tRef<tWindow>> Pages() const { return {}; }
  /** The window itself, or one of its pages, which then lies in front. */
  virtual tWindow* TurnToFaulty();
  void GiveUpEdit();
  void KeepEntries();
  void GiveUp();
  void HandleAsBlank(int code);
  void StopListening();
  void ShowAs(int code);
  /** Where the title stands; empty without one. */
  tRect TitleBar() const;
  /** A dialog, menu or box that lies over the pages by itself. */
  bool IsPopup() const;
  void DrawTitle();
  void DrawHelp();

  const tRef<tWindow> parent;
  const tRef<tMutex> lock;
  const tRef<tCanvas> canvas;
  const tWindowKey key;
  tRect place;
  tString title;
  int titleIcon = tIconSet::kNoIcon;
  bool titleAtLeft = false;
  std::vector<tSeat> seats;  // in drawing order
  int focus = kNoControl;
  bool focusChosen = false;
  int shownAs = kShowBehind;
  bool arrowKept = false;  // the control makes use of the arrow that is held
  bool beeped = false;
  bool hidden = false;
  bool embedded = false;  // a page of a container
  bool built = false;
  bool opened = false;
  bool givenUp = false;   // for want of memory
  bool untouched = true;  // no key yet
  bool listening = false;
  bool closing = false;
  bool ended = false;
};
