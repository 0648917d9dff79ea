#pragma once

#include <vector>

#include "ui/toolkit/field.h"

/** One of several items between two arrows; Left and Right go through them. ENT chooses the item
 *  that is shown. */
class tChoiceSpinner : public tField {
 public:
  using tField::tField;
  tControlKind GetKind() const override { return tControlKind::ChoiceSpinner; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;

  void Clear();
  void AddItem(const tString& text, int tag = 0);
  int GetCount() const { return static_cast<int>(items.size()); }
  bool IsEmpty() const { return items.empty(); }
  void SetSelection(int index);
  int GetSelection() const { return selected; }
  int GetTag() const;
  tString GetSelectedText() const;
  /** Round the ends; false with fewer than two items. */
  bool Step(int by);

 private:
  struct tItem {
    tString text;
    int tag;
  };
  std::vector<tItem> items;
  int selected = -1;
};
