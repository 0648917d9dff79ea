#pragma once

#include <optional>

#include "userdata/waypoint.h"

/** Waypoints that are calls of vessels by radio, most of them in distress. */

/** The need of a vessel that has only pressed the button. She may tell it later. */
constexpr const char* kUntoldNeed = "Undesignated distress";

/** Why a vessel calls: the first line of the comment. Other displays of the boat don't tell it. */
tString NeedOf(const tWaypoint& call);
/** The same vessel in the same need, as far as that is known. */
bool IsSameCall(const tWaypoint& call, const tWaypoint& earlier);
/** An earlier call of hers has told more of the need. */
bool TellsLess(const tWaypoint& call, const tWaypoint& earlier);
/** What is known of a vessel when a backup tells of the same call: she is where she called from last.
 *  Nothing when it is another one, or none. */
std::optional<tWaypoint> LatestCall(const tWaypoint& stored, const tWaypoint& added);
