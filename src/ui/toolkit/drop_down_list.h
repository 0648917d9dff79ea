#pragma once

#include <vector>

#include "ui/toolkit/field.h"

/** One of several texts. ENT drops the list down, Up and Down move through it, ENT takes the choice
 *  and EXIT goes back to the old one. The window hears of each move and, at the end, once more. */
class tDropDownList : public tField {
 public:
  using tField::tField;
  tControlKind GetKind() const override { return tControlKind::DropDownList; }
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tAnswer OnKey(tKey key, bool pressed) override;
  void BeginEdit() override;

  void Clear();
  void AddItem(const tString& text) { items.push_back(text); }
  int GetCount() const { return static_cast<int>(items.size()); }
  /** Any index will do: one without an item shows an empty field. */
  void SetSelection(int index) { selected = index >= 0 && index < GetCount() ? index : -1; }
  int GetSelection() const { return selected; }
  tString GetSelectedText() const { return selected < 0 ? tString() : items[selected]; }

 private:
  void DrawDropped(tCanvas& canvas) const;

  std::vector<tString> items;
  int selected = -1;
  int before = -1;  // the edit
};
