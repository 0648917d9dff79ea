#pragma once

#include <atomic>

#include "core/geo/view_transform.h"
#include "map/database/info_record.h"

/** What lies under the cursor of a map window? */
struct tCursorQuery {
  int window = 0;
  /** Of the window's last picture. */
  tViewTransform view = {};
  tMercatorPoint cursor = {};
  /** How far that picture is shifted on the screen. */
  tScreenPoint offset = {};
  /** Pixels. */
  int pointRadius = 0, lineRadius = 0;
  /** Once it is set, the search ends with what it has. */
  const std::atomic<bool>* abort = nullptr;
};

struct tCursorAnswer {
  /** There may be an object, or a height, or both. */
  tSharedHandle object;
  tMapObjectKind kind = tMapObjectKind::None;
  tString name;
  /** Of the ground there, with its unit. */
  tString height;

  bool IsFound() const { return object || !height.IsEmpty(); }
};

/** Points go before lines, and lines before areas. Takes the window's slot and the read lock, so the
 *  caller must not hold the read lock alone. */
tCursorAnswer GetObjectInfoAtCursor(const tCursorQuery& query);
