#pragma once

#include <vector>

#include "userdata/page_layout.h"

/** A group of pages as the PAGES selector lists it. */
struct tGroupEntry {
  int group = 0;
  tPageEntry entry;
  int width = 0;  // of its row

  bool IsShown() const { return !entry.hidden && !entry.disabled; }
};

/** A page mode: a tab of the PAGES selector. */
struct tModeEntry {
  int mode = 0;
  tPageEntry entry;
  int width = 0;  // of its tab
  std::vector<tGroupEntry> groups;

  bool IsShown() const { return !entry.hidden && !entry.disabled; }
  /** The group with this number while it is shown, else the first that is; null when none is. */
  const tGroupEntry* GroupOrFirst(int group) const;
  /** Of the rows of all groups that are shown. */
  int ListHeight() const;
  int ListWidth() const;
};

/** What the PAGES key offers, sorted by the order that the entries ask for; the newest comes first
 * among equals. The GroupManager task fills it from the user's page layouts and reads it. */
class tModeServer {
 public:
  static constexpr int kRowHeight = 25;

  /** Takes over what the user's page layouts offer. The test pages are there only in the factory.
   */
  void Load();
  void ClearModes() { modes.clear(); }
  /** One that is there already gets the new name and flags and keeps its place. */
  void AddMode(int mode, const tPageEntry& entry);
  void AddGroup(int mode, int group, const tPageEntry& entry);

  const std::vector<tModeEntry>& Modes() const { return modes; }
  /** Room for all tabs and for the widest list; the screen's width at most. */
  int SelectorWidth() const;

 private:
  std::vector<tModeEntry> modes;
};

tModeServer& ModeServer();

/** The service's row of the task table. It is only called directly. */
void StartModeServer();
