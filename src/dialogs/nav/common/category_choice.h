#pragma once

#include <functional>

#include "core/geo/mercator.h"
#include "core/ref.h"
#include "core/text/string.h"
#include "ui/toolkit/window.h"
#include "userdata/store_result.h"

struct tChosenPlace {
  tMercatorPoint position = {};
  tString name = {};
  /** kNoItem for a place that is not stored. */
  int waypoint = kNoItem;
};

/** What the user is looking for a place for. Each screen of a find hands it on unchanged to the
 *  next. As it is made, he is simply looking, and the last screen offers to go there. A screen that
 *  needs a place from him fills it in:
 *
 *      OpenPlacePicker({.requester = tRef<tWindow>(this),
 *                       .label = Tr("Set Reference"),
 *                       .help = Tr("Selects the reference waypoint..."),
 *                       .onChoosePlace = [this](auto& place) { SetReference(place.position); }});
 *
 *  The screens of the find descend from the requester, so the callbacks run under its lock. */
struct tCategoryChoice {
  /** Off while the map is lent to another screen: nothing leads to the place or shows it. */
  bool active = true;
  tRef<tWindow> requester = {};
  /** Of the button that answers, in the user's language. */
  tString label = {}, help = {};
  /** For a requester that needs a stored waypoint: any other place is stored for it. */
  std::function<void(int waypoint)> onChooseWaypoint = {};
  std::function<void(const tChosenPlace&)> onChoosePlace = {};

  /** The last screen answers the requester, instead of starting navigation. */
  bool IsPicker() const { return onChooseWaypoint || onChoosePlace; }
};

/** The subject of kFindCategoryDialog (dialogs/nav/map_dialogs.h) when a screen needs a place. */
struct tPickerRequest {
  tCategoryChoice choice = {};
  /** A new waypoint may be projected from another. */
  bool projectionAllowed = true;
};

/** Opens the categories over the choice's requester. */
void OpenPlacePicker(const tCategoryChoice& choice, bool projectionAllowed = true);

/** For the last screen of a picker. Closes it and all that lie between it and the requester, and
 *  answers. A place that has to be stored and finds no room is told of, and answers nothing. */
void AnswerChoice(tWindow& screen, const tCategoryChoice& choice, tChosenPlace place);
