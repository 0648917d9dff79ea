#pragma once

#include <limits>
#include <optional>

#include "core/geo/mercator.h"
#include "core/ref.h"
#include "dialogs/nav/common/category_choice.h"
#include "userdata/settings/map_view.h"
#include "userdata/store_result.h"

/** Screens borrow the full map page. The dialogs that are open wait unseen under it, and EXIT brings
 *  them back, over the page that they lay on. */

/** Metres across a map on which one place is looked at. */
constexpr double kCloseUpRange = 2000;

/** The cursor on a place that a screen tells of, from close by. The map marks its object or its
 *  waypoint. When the user is in the middle of something on the map and has just looked for a place
 *  there, he goes on with that, and the find closes. */
void ShowOnMap(tWindow& screen, const tCategoryChoice& choice, const tMercatorPoint& place,
               const tSharedHandle& object = {}, int waypoint = kNoItem);

/** The same view for good: nothing waits, and the map is for what it was for. Close the dialogs
 *  first. */
void MoveMapTo(const tMercatorPoint& place);

struct tMapLoan {
  tMapMode mode = tMapMode::FindWaypoint;
  /** Without one the cursor stays where it is. */
  std::optional<tMercatorPoint> cursor = {};
  double widestRange = std::numeric_limits<double>::max(), narrowestRange = 0;
  int route = 0, insertPosition = 0;
};

/** For the user to do something there. */
void BorrowMap(const tMapLoan& loan);

/** Another screen has it. */
bool IsMapBorrowed();

/** Back to the page from before, for a screen that ends the loan itself. */
void ReturnFromMap();
