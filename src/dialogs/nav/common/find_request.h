#pragma once

#include <functional>
#include <optional>

#include "dialogs/nav/common/category_choice.h"
#include "map/search/records.h"

/** What the user is to pick a name from, letter by letter. */
struct tFindRequest {
  enum class tSource { UserWaypoints, MapObjects, Streets, Cities, Highways };

  tSource source = tSource::UserWaypoints;

  /** Waypoints and objects go on to their information, with this. */
  tCategoryChoice choice = {};
  tSearchGroup group = {};

  /** Streets and highways: where the list opens, and who gets the one that is chosen. The callbacks
   *  run under the opener's lock. */
  std::optional<tMapSearchKey> street = {};
  std::function<void(const tMapSearchKey&)> onStreet = {};

  /** The same for cities. */
  std::optional<tLocality> city = {};
  std::function<void(const tLocality&)> onCity = {};
};
