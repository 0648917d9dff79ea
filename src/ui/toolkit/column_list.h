#pragma once

#include <functional>
#include <vector>

#include "ui/toolkit/row_list.h"

/** A list with columns. Texts are either kept here, added cell by cell, or asked for while a row is
 *  drawn: then the number of rows alone is set, and a list of a whole map's streets costs as little
 * as one of ten. */
class tColumnList : public tRowList {
 public:
  struct tColumn {
    /** Pixels inside the list, both included; what reaches beyond is cut off. */
    int from = 0, to = 0;
    tString title = {};
    int font = 12;
    /** The tags of the cells are icons. */
    bool isIcon = false;
    bool centred = false;
    /** Asked for each visible row, under the window's lock; empty uses the cells. */
    std::function<tString(int row)> text = {};
    std::function<int(int row)> icon = {};
    /** Of each row's icon, where it is not the unit's own. */
    std::function<int(int row)> iconSet = {};
  };

  explicit tColumnList(const tRect& place);
  void Draw(tCanvas& canvas, tFocus focus = tFocus::None) override;
  tControlKind GetKind() const override { return tControlKind::ColumnList; }

  /** Drops rows and columns. */
  void Clear();
  void ClearRows();
  int AddColumn(tColumn column);
  /** The next cell of a column: its row exists from then on. Columns may fill at different times.
   */
  void AddCell(int column, const tString& text, bool enabled = true, int tag = 0);
  void SetCellText(int column, int row, const tString& text);
  tString GetCellText(int column, int row) const;
  int GetTag(int column, int row) const;
  /** Rows whose texts are asked for. */
  void SetRowCount(int rows);

  /** Height of a row and its first baseline, instead of one line in the middle. Rows that are high
   *  enough show long texts in several lines. */
  void SetRowLayout(int height, int baseline);

 protected:
  bool IsItemEnabled(int row) const override;
  void DrawItem(tCanvas& canvas, int row, const tRect& at, int textFlags) override;
  int HeaderHeight() const override;
  void DrawHeader(tCanvas& canvas, const tRect& at) override;
  bool ScrollSideways(int direction) override;

 private:
  struct tCell {
    tString text;
    int tag = 0;
    bool enabled = true;
  };
  struct tFilledColumn {
    tColumn look;
    std::vector<tCell> cells;
    int font = look.font;  // in which all rows fit that were seen so far
  };
  const tCell* Cell(int column, int row) const;
  void RestFonts();

  std::vector<tFilledColumn> columns;
  int baseline = 0;  // 0: in the middle of the row
  int shift = 0;     // sideways
  bool hasShrunk = false;
};
