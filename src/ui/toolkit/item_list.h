#pragma once

#include <optional>
#include <vector>

#include "ui/toolkit/row_list.h"

/** A tree: branches open and close, leaves may carry a check mark. Rows count as they are listed,
 *  closed branches included. */
class tItemList : public tRowList {
 public:
  enum class tCheckMode {
    Single = 0,   // a new mark takes away the last
    Several = 1,  // up to a number
    None = 2,
  };
  struct tItem {
    tString text = {};
    /** Row of its branch; none for the top level. */
    std::optional<int> parent = {};
    bool isBranch = false;
    bool hasCheckMark = true;
    bool checked = false;
    bool expanded = true;
    int indent = 0;
  };

  using tRowList::tRowList;
  tControlKind GetKind() const override { return tControlKind::ItemList; }
  tAnswer OnKey(tKey key, bool pressed) override;

  void Clear();
  /** Puts it behind the last child of its parent and gives its row; -1 when the parent does not
   *  exist. */
  int AddItem(const tItem& item);
  void RemoveItem(int row);
  /** -1 for none. */
  int GetSelected() const;
  void Select(int row);
  void SetFirstVisible(int row);
  bool IsChecked(int row) const;
  bool IsExpanded(int row) const;
  bool IsBranch(int row) const;
  /** Children of a row; without one, the top level's. */
  int GetChildCount(std::optional<int> row = {}) const;
  std::optional<int> GetParent(int row) const;

  void SetCheckMode(tCheckMode to) { mode = to; }
  void SetMaxChecked(int n) { maxChecked = n; }
  void SetItemFont(int number);
  /** What ENT does: opens or closes a branch, marks a leaf. False when the mark is refused. */
  bool Activate(int row);

 protected:
  void DrawItem(tCanvas& canvas, int item, const tRect& at, int textFlags) override;

 private:
  struct tRow : tItem {
    int depth = 0;
  };
  bool Exists(int row) const { return row >= 0 && row < static_cast<int>(rows.size()); }
  int EndOf(int row) const;
  /** Closed branches hide their rows: works out which are seen. */
  void List();
  /** Scrolls until as much of an open branch is in sight as fits, its own row included. */
  void ShowBranch(int row);

  std::vector<tRow> rows;
  std::vector<int> seen;
  tCheckMode mode = tCheckMode::Single;
  int maxChecked = 1;
};
