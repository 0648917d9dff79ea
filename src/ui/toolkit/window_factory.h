#pragma once

#include <functional>

#include "ui/toolkit/window.h"
#include "ui/toolkit/window_handle.h"
#include "ui/toolkit/window_names.h"

/** What builds the windows that keys name. One table for the whole instrument: each area adds its
 *  rows at start-up.
 *
 *      AddWindow<tScreenSettingsScreen>(kScreenDialog);
 *
 *  for a class with the constructor (const tWindowOrder&). */
using tWindowMaker = std::function<tRef<tWindow>(const tWindowOrder&)>;

/** Any id of the kind that has no row of its own. */
constexpr int kAnyWindowId = -1;

/** Once for each key. Null says that the key is known and opens nothing. */
void AddWindow(const tWindowKey& key, tWindowMaker maker);

template <class T>
void AddWindow(const tWindowKey& key) {
  AddWindow(key, [](const tWindowOrder& order) -> tRef<tWindow> { return MakeRef<T>(order); });
}

bool HasWindow(const tWindowKey& key);

/** Only builds: for a page of a container, which gets no place of its own. */
tRef<tWindow> BuildWindow(const tWindowOrder& order);

/** Builds and registers. A key without a row gives the blank page; the handle is empty when the
 *  window wants no place or memory is short. */
tWindowHandle MakeWindow(const tWindowOrder& order);
