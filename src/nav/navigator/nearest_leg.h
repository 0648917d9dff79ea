#pragma once

#include <optional>
#include <span>

#include "core/geo/mercator.h"

/** Whoever is that near to a leg may sail along it: a quarter of a statute mile. */
inline constexpr double kNearWayNm = 0.217;

/** The point of a route to sail to first: the end of the leg that lies nearest to the boat, or the
 *  first point while the boat has not reached the route yet. Of equally near legs the later one; but
 *  where a route leads by the same place several times, the first of them: out before home. A round
 *  trip begins where it ends: within a tenth of a mile of its last point, or beyond that. Its ends are one
 *  harbour, or its last leg leads by its first mark; who is half a mile beyond such an end goes home first. */
int NearestLeg(std::span<const tMercatorPoint> route, const tMercatorPoint& boat);

/** How many legs the boat has gone by, of those from the start of the present one on: she sails along a
 *  later one, or along none of them yet. Being near is not enough, as a boat that tacks or turns back comes
 *  near to other legs, too. Nor is being near to a later one as near as to the present: outside a harbour
 *  she may wait beside the leg that lies behind its mole. */
std::optional<int> LegsGoneBy(std::span<const tMercatorPoint> ahead, const tMercatorPoint& boat,
                              double course);

/** Whether the boat lies on the leg from `mark` to `next`, or clearly nearer to that than to the one that led
 *  to the mark. */
bool IsOnNextLeg(const tMercatorPoint& from, const tMercatorPoint& mark, const tMercatorPoint& next,
                 const tMercatorPoint& boat);
