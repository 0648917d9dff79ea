#pragma once

#include "dialogs/nav/finds/name_source.h"

/** The names of a category's objects. They are too many to go through their letters: the user writes
 *  what he likes, a search looks for it, and the list follows when the answer is there. */
class tCategoryNames : public tNameSource {
 public:
  /** Begins with the text of the last time. */
  tCategoryNames(tWindow& screen, const tFindRequest& request);

  /** Has no rows until the first answer. */
  bool Fill(int visibleRows) override;
  bool Move(int rows) override;
  void Rewind() override { Search({}); }
  void Choose() override;

  /** What the user wrote, or the name that he moved to. */
  const tString& Text() const { return text; }
  void Search(const tString& written);
  /** On kNameSearchEvent. False, and a box, when the category has no names at all. */
  [[nodiscard]] bool TakeAnswer();
  /** The screen has closed. */
  void End();

 private:
  void Show();

  tWindow& screen;
  const tSearchGroup group;
  const tCategoryChoice choice;
  tString text;
  std::vector<tNearestResult> page;
  int height = 1;
  bool isWaiting = false;
};
