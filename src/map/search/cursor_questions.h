#pragma once

#include <deque>

#include "map/plotter/cursor_search.h"
#include "map/search/search_slot.h"

/** Answers the map pages, with a slot for each question of each window. */
class tCursorQuestions : public tCursorSearch {
 public:
  tCursorQuestions();

  bool Ask(tCursorQuestion question, const tCursorPlace& place) override;
  std::optional<tCursorHit> TakeAnswer(tCursorQuestion question, int window) override;
  void Drop(int window) override;
  tSharedHandle FindMapObject(const tMercatorPoint& position, const tString& name) override;
  bool HasExits() override;

  /** All end early, and answer with what they have. */
  void Hurry();

 private:
  tSearchSlot<tCursorHit>& SlotOf(tCursorQuestion question, int window);

  std::deque<tSearchSlot<tCursorHit>> slots;
};
