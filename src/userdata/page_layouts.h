#pragma once

#include <optional>
#include <vector>

#include "userdata/page_layout.h"
#include "userdata/store_result.h"

class tMemoryStream;
class tStoredObjects;

/** The pages of the unit: modes, the groups of each mode, and the windows of each group; and which
 *  of them the user looks at. The groups of mode 0 are the menus. Modes and groups have numbers of
 *  their own choice and keep the order in which they were made.
 *
 *  All changes show at once. Those of a group are kept with SaveGroup, the others, and what the
 * user looks at, within a minute. */
class tPageLayouts {
 public:
  static constexpr int kWindowLimit = 30;

  int GetModeCount() const;
  /** The mode at a position of the list; kNoItem behind its end. */
  int GetModeAt(int position) const;
  std::optional<tPageEntry> GetMode(int mode) const;
  /** Makes the mode when it is new. */
  void SetMode(int mode, const tPageEntry& entry);
  /** With its groups. */
  void DeleteMode(int mode);

  int GetGroupCount(int mode) const;
  int GetGroupAt(int mode, int position) const;
  std::optional<tPageEntry> GetGroup(int mode, int group) const;
  /** Makes the group, and its mode, when they are new. */
  void SetGroup(int mode, int group, const tPageEntry& entry);
  /** With its windows. */
  void DeleteGroup(int mode, int group);
  tStoreResult SaveGroup(int mode, int group);

  /** 0 when there is no such group. */
  int GetGroupWindowCount(int mode, int group) const;
  std::optional<tGroupWindow> GetGroupWindow(int mode, int group, int index) const;
  /** Appends a window, making the mode and the group when they are new. kRefused when the group has
   *  30 already. */
  tStoreResult AddGroupWindow(int mode, int group, const tGroupWindow& window);
  void DeleteGroupWindow(int mode, int group, int index);

  int GetCurrentMode() const;
  void SetCurrentMode(int mode);
  /** 0 until one has been chosen. */
  int GetModeCurrentGroup(int mode) const;
  void SetModeCurrentGroup(int mode, int group);
  /** kNoItem until one has been chosen. */
  int GetGroupCurrentWindow(int mode, int group) const;
  void SetGroupCurrentWindow(int mode, int group, int index);

 protected:
  explicit tPageLayouts(tStoredObjects& objects) : objects(objects) {}

  void LoadMode(int mode, tMemoryStream& body);
  void LoadGroup(int mode, int group, tMemoryStream& body);
  void LoadSelections(tMemoryStream& body);
  bool SavePages();
  void ForgetPages();

 private:
  struct tGroup {
    int number = 0;
    tPageEntry entry = {};
    std::vector<tGroupWindow> windows = {};
    int currentWindow = kNoItem;
    bool changed = true;  // since it was saved

    void Fields(auto& record);
  };
  struct tMode {
    int number = 0;
    tPageEntry entry = {};
    std::vector<tGroup> groups = {};
    int currentGroup = 0;
    bool changed = true;
  };
  /** Null when there is none. */
  tMode* Find(int mode) const;
  tGroup* Find(int mode, int group) const;
  /** Made when it is new. */
  tMode& Mode(int mode);
  tGroup& Group(int mode, int group);
  bool Save(int mode, tGroup& group);
  bool SaveSelections();

  tStoredObjects& objects;
  std::vector<tMode> modes;
  int currentMode = 0;
  bool selectionsChanged = false;  // what the user looks at, and the order of modes and groups
};
