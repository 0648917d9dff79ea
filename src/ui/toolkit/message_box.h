#pragma once

#include <array>
#include <functional>
#include <optional>

#include "ui/toolkit/key_sequence.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"

/** What a box says; the usual ones stand ready in notices.h. Texts are shown as they are: translate
 *  them first.
 *
 *      Show({.title = Tr("Question"), .text = Tr("Transfer data which way?"), .icon = kQuestionIcon,
 *            .buttons = {Tr("Save"), Tr("Load")},
 *            .onAnswer = [this](int answer) { answer == 0 ? Close() : Begin(answer == 2); }}); */
struct tNotice {
  static constexpr int kButtons = 4;

  tString title = {};
  /** Wrapped; line feeds and blank lines are kept. */
  tString text = {};
  int icon = 20000;
  /** An empty one is no button. Without any, the box is a notice that any key closes. */
  std::array<tString, kButtons> buttons = {};
  /** The button that has the focus at first, from 1. */
  int standard = 1;
  /** Closes by itself after this time; 0 waits for the user. A notice has that time to itself: it
   *  begins anew when an alarm that lay over it is gone. */
  int closeAfterMs = 0;
  /** EXIT answers 0. Without it, EXIT only closes the box. */
  bool reportsExit = true;
  /** The box is about the card in this drive: it goes when the card does, without an answer. */
  std::optional<int> drive = {};
  /** Gets the answer under the owner's lock, once the box is closed. Without it, the owner's
   *  OnMessageBoxResult does. */
  std::function<void(int answer)> onAnswer = {};
};

constexpr int kWarningIcon = 69;
constexpr int kNoticeIcon = 70;
constexpr int kErrorIcon = 71;
constexpr int kQuestionIcon = 72;

/** A box over its owner, which it holds until the answer has arrived. The answer comes exactly
 * once; a box without buttons gives 0, or nothing when it does not report EXIT. */
class tMessageBox : public tWindow {
 public:
  static constexpr tWindowKey kKey{kMessageBoxDialog};

  tMessageBox(const tRef<tWindow>& owner, const tNotice& notice);
  /** One that nobody owns, with a key of its own in the window factory. */
  tMessageBox(const tWindowOrder& order, const tNotice& notice);

  void HandleKey(int code) override;
  void OnExit(bool pressed) override;
  void OnControlActivated(int id) override { Answer(id); }
  void OnTimer(int event) override;
  void RegisterKeyRepeat() override {}
  void BuildControls() override;
  void Open() override;
  void Draw() override;

  /** A notice that goes by itself holds no key up: the shell takes it away for any but ENT and EXIT,
   *  which only close it, and those that it has a use for. */
  virtual bool GivesWayTo(int /*keyCode*/) const { return IsPassing(); }

 private:
  void LayOut();
  bool HasButtons() const;
  bool IsPassing() const { return !HasButtons() && notice.closeAfterMs > 0; }
  /** Closes the box first: what the owner opens now lies where it was. */
  void Answer(int answer);
  void Leave();
  bool UnlocksSystemInfo(int code);
  std::int32_t CardInDrive() const;

  const tNotice notice;
  const std::int32_t card;
  tString text;  // in its lines
  tRect textPlace;
  bool keyWentDown = false;
  bool isInSight = true;  // nothing lies over it
  bool answered = false;
  /** On the box with the software version these keys open what technicians want to know. */
  static constexpr int kUnlockKeys[] = {kZoomInKey, kZoomInKey, kZoomOutKey, kZoomOutKey};
  tKeySequence unlock{kUnlockKeys};
};

/** Shows a box; null when it could not be opened. Who keeps the reference can close it again with
 *  CloseLocked, for example when the work that it reports is done. */
tRef<tMessageBox> ShowNotice(const tRef<tWindow>& owner, const tNotice& notice);
