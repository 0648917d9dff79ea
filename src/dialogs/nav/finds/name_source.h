#pragma once

#include <memory>
#include <vector>

#include "dialogs/nav/common/find_request.h"

/** A sorted list of names behind "Find By Name". It may be far too long to hold, so a source keeps
 *  the rows that are in sight, and moves them when it is told. All under the screen's lock. */
class tNameSource {
 public:
  struct tRow {
    /** What the entry shows, and what the list does. */
    tString name = {}, text = {};
    int iconSet = 0, symbol = tIconSet::kNoIcon;
  };
  struct tSight {
    std::vector<tRow> rows = {};
    int selected = 0, top = 0;
    /** For the scroll bar: the place of the first of `rows` among all. 0 when they are all. */
    int first = 0, all = 0;
  };

  virtual ~tNameSource() = default;

  /** Reads the list, at first or again, and stays at the same name as far as it can. False, and the
   *  user is told what he needs to know, when there is nothing to list. */
  [[nodiscard]] virtual bool Fill(int visibleRows) = 0;
  /** The selection goes down by so many rows, or up. False at the end. */
  virtual bool Move(int rows) = 0;
  /** To the first name that has the next letter at the cursor, and the same ones before it. Behind
   *  the end of the name, up is the first that goes on. False when there is no other. */
  virtual bool Spin(bool /*up*/, int /*cursor*/) { return false; }
  virtual void Rewind() = 0;
  /** ENT on the selected row. */
  virtual void Choose() = 0;

  const tSight& Sight() const { return sight; }

 protected:
  /** Rows that are seen above the one that a letter leads to. */
  static constexpr int kRowsAbove = 1;

  tSight sight;
};

/** The user's own waypoints. */
std::unique_ptr<tNameSource> MakeWaypointNames(tWindow& screen, const tFindRequest& request);
/** Streets, cities or highways. */
std::unique_ptr<tNameSource> MakeIndexNames(tWindow& screen, const tFindRequest& request);
