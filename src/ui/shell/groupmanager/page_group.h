#pragma once

#include <vector>

#include "ui/shell/groupmanager/window_record.h"

/** The pages of the group that the user looks at, side by side. At most one is selected: it has the
 *  keys. */
class tPageGroup {
 public:
  static constexpr int kNone = -1;

  /** Takes the place of what was shown. False, with everything as it was, when the layouts know no
   *  window of this group. The pages are made but not opened. */
  bool Show(int mode, int group, const tRef<tCanvas>& canvas);

  int Mode() const { return mode; }
  int Group() const { return group; }
  int Count() const { return static_cast<int>(pages.size()); }
  int CountSelectable() const;
  int CountConfigurable() const;

  int Selected() const { return selected; }
  void Select(int index) { selected = index; }
  /** Remembers the selected page as the group's. */
  void StoreSelected() const;
  /** The first after the selected one that may be selected, going round; kNone when there is none.
   */
  int NextSelectable() const;
  /** The page that gets the keys: the selected one, else the first. Null without pages. */
  tWindowRecord* InFront();

  tWindowRecord* Find(const tWindowKey& key);
  tWindowRecord* Find(const tWindow& window);
  tWindowRecord& operator[](int i) { return pages[static_cast<std::size_t>(i)]; }
  auto begin() { return pages.begin(); }
  auto end() { return pages.end(); }

 private:
  int FirstSelectable() const;

  int mode = 0;
  int group = 0;
  int selected = kNone;
  std::vector<tWindowRecord> pages;
};
