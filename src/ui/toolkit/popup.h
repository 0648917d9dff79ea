#pragma once

#include <utility>

#include "ui/toolkit/window.h"

/** Lays a finished window over the others. False when it could not be registered; then it ends with
 *  its last reference. */
bool OpenPopup(const tRef<tWindow>& window);

/** Makes a window and lays it over the others:
 *
 *      OpenPopup<tEditWaypointScreen>(tRef<tWindow>(this), waypoint);
 *
 *  Null when memory is short. */
template <class T, class... Args>
tRef<T> OpenPopup(Args&&... args) {
  tRef<T> window = MakeRef<T>(std::forward<Args>(args)...);
  if (!window || !OpenPopup(tRef<tWindow>(window))) return nullptr;
  return window;
}
