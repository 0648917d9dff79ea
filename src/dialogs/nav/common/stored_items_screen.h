#pragma once

#include <vector>

#include "ui/toolkit/column_list.h"
#include "ui/toolkit/window.h"
#include "userdata/store_result.h"

/** The icon beside the route or leg that is followed, and the trail that is recorded. */
inline int InUseMark(bool isInUse) { return isInUse ? 155 : tIconSet::kNoIcon; }

/** A screen with a list of the user's routes or trails, in the order of the store. The selection
 *  stays with its item when others come and go, or it gets another name. */
class tStoredItemsScreen : public tWindow {
 public:
  /** `whenEmpty` is English. */
  tStoredItemsScreen(const tWindowOrder& order, tSize size, int list, const char* whenEmpty)
      : tWindow(order, size), listId(list), whenEmpty(whenEmpty) {}

  void OnDataChanged() override;
  void OnItemChosen(int) override;

 protected:
  virtual int ItemCount() const = 0;
  virtual int ItemAt(int position) const = 0;
  /** Columns that ask for their texts. */
  virtual void AddColumns(tColumnList& list) = 0;
  virtual void OpenItem(int item) = 0;

  /** kNoItem beyond the ends. */
  int ItemOfRow(int row) const;
  /** With the next refresh. */
  void Select(int item) { wanted = item; }

 private:
  const int listId;
  const char* const whenEmpty;
  std::vector<int> items;
  int wanted = kNoItem;
};
