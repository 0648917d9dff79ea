#pragma once

#include <string>
#include <utility>

#include "ui/toolkit/system.h"

/** Notes alarms and events instead of showing them: "+1" raised, "-1" cleared, "e4" posted. */
class tAlarmNotes : public tSystem {
 public:
  tAlarmNotes() : before(System()) { SetSystem(this); }
  ~tAlarmNotes() override { SetSystem(&before); }

  void RaiseAlarm(int alarm, const tString&) override { Note('+', alarm); }
  void ClearAlarm(int alarm) override { Note('-', alarm); }
  void PostEvent(int event) override { Note('e', event); }
  std::string Take() { return std::exchange(notes, ""); }

 private:
  void Note(char what, int number) {
    notes += (notes.empty() ? "" : " ") + (what + std::to_string(number));
  }

  tSystem& before;
  std::string notes;
};
