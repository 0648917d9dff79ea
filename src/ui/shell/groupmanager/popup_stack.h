#pragma once

#include <vector>

#include "ui/shell/groupmanager/window_record.h"

/** The popups over the pages, the lowest first. An alarm stays on top: other popups open under it,
 *  and the next alarm takes its place. */
class tPopupStack {
 public:
  static constexpr int kMost = 15;

  /** False when a popup with this key would find no place. */
  bool HasRoomFor(const tWindowKey& key) const;
  /** Puts a finished popup at its place. False, with the stack as it was, when there is none. */
  bool Add(tWindowRecord popup);
  /** Takes away the topmost popup with the key, or this very window. The popup lives on in the
   *  result, until the caller lets it go. */
  std::optional<tWindowRecord> Take(const tWindowKey& key);
  std::optional<tWindowRecord> Take(const tWindow& window);
  std::optional<tWindowRecord> TakeTop();

  int Count() const { return static_cast<int>(popups.size()); }
  /** Null when there is none; the topmost where several have the key. */
  tWindowRecord* Find(const tWindowKey& key);
  tWindowRecord* Find(const tWindow& window);
  tWindowRecord* Top() { return popups.empty() ? nullptr : &popups.back(); }

  auto begin() { return popups.begin(); }
  auto end() { return popups.end(); }

 private:
  bool ReplacesTop(const tWindowKey& key) const;
  std::optional<tWindowRecord> Take(const tWindowRecord* popup);

  std::vector<tWindowRecord> popups;
};
