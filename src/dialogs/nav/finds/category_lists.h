#pragma once

#include <functional>
#include <vector>

#include "dialogs/nav/finds/categories.h"
#include "ui/toolkit/window.h"

class tColumnList;

/** Categories at the left, and the parts of the selected one at the right: the user's own things
 *  first, then the groups of the maps with their layers. It opens where it was left. */
class tCategoryLists : public tWindow {
 public:
  void BuildControls() override;
  void Open() override;
  void OnDataChanged() override;
  void OnControlChanged(int id) override;
  void OnEnt(bool pressed) override;
  void OnExit(bool pressed) override;
  void OnHide() override;

 protected:
  enum { kCategories, kParts };

  struct tRow {
    /** In the user's language. */
    tString text;
    /** What ENT does, also on a row that is greyed. Without it, what it does on the selected part. */
    std::function<void()> act = {};
    bool isDrawn = false;
    bool isGreyed = false;
  };
  struct tCategory : tRow {
    std::vector<tRow> parts = {};
  };

  tCategoryLists(const tWindowOrder& order, tCategoryUse use);

  virtual std::vector<tCategory> OwnCategories() = 0;
  /** ENT on a group of the maps, or on one of its layers. */
  virtual void OnMapCategory(const tMapLayer& group, const tMapLayer* layer) = 0;

 private:
  tCategory CategoryOf(const tMapLayer& group);
  tColumnList& List(int id) const;
  void AddRow(int list, const tRow& row);
  void ShowParts();

  const tCategoryUse use;
  std::vector<tCategory> categories;
};
