#pragma once

#include <optional>
#include <vector>

#include "userdata/store_result.h"
#include "userdata/user_icon.h"

class tMemoryStream;
class tStoredObjects;

/** The icons on the map, a plain list: deleting one moves the later ones up. */
class tIconList {
 public:
  static constexpr int kLimit = 32767;

  int GetIconCount() const;
  /** Nothing behind the end of the list. */
  std::optional<tUserIcon> GetIcon(int position) const;
  /** Appends it. kStorageFull is the only refusal. */
  tStoreResult AddIcon(const tUserIcon& icon, int& position);
  void DeleteIcon(int position);
  void DeleteAllIcons();

 protected:
  explicit tIconList(tStoredObjects& objects) : objects(objects) {}

  void LoadIcon(int number, tMemoryStream& body);
  void ForgetIcons();

 private:
  struct tEntry {
    int number;  // of its object, rising with the position
    tUserIcon icon;
  };

  tStoredObjects& objects;
  std::vector<tEntry> icons;
};
