#pragma once

#include <cstdint>

/** What a window is to the shell; the first half of its key. */
enum tWindowKind : std::int32_t {
  kPageWindow = 0,
  kDialogWindow = 1,
  kAlarmWindow = 2,     // over everything; takes ENT and EXIT
  kSteeringWindow = 3,  // lies over a page that goes on taking keys; takes arrows and EXIT
  kMenuItemWindow = 4,
};

/** Names a class of windows. Page layouts are stored with it. */
struct tWindowKey {
  std::int32_t kind = kPageWindow;
  std::int32_t id = 0;

  bool operator==(const tWindowKey&) const = default;
  /** The key of an empty place in a layout. */
  constexpr bool IsEmpty() const { return kind == 0 && id == 0; }
};
