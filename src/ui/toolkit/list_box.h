#pragma once

#include <vector>

#include "ui/toolkit/row_list.h"

/** A list of texts, or of icons in a grid. */
class tListBox : public tRowList {
 public:
  using tRowList::tRowList;
  tControlKind GetKind() const override { return tControlKind::ListBox; }

  void Clear();
  /** Gives the index that the item took: sorted ones stand in the order of names. */
  int AddItem(const tString& text, int tag = 1, bool sorted = false, bool enabled = true);
  int GetCount() const { return Count(); }
  /** Empty beyond the ends. */
  tString GetItemText(int index) const;
  /** Beyond the last one it adds an item. */
  void SetItemText(int index, const tString& text);
  int GetItemTag(int index) const;
  bool IsItemEnabled(int index) const override;

  /** Shows the tags as icons, in cells side by side. */
  void ShowIcons(int cellWidth = 32, int cellHeight = 32);

 protected:
  void OnResize() override;
  void DrawItem(tCanvas& canvas, int item, const tRect& at, int textFlags) override;

 private:
  struct tItem {
    tString text;
    int tag;
    bool enabled;
  };
  std::vector<tItem> items;
  int cellWidth = 0;  // of icons; 0 shows texts
};
