#pragma once

#include <span>

#include "core/geo/mercator.h"
#include "nav/route_points.h"

/** For so many points, with those of the one before. */
int RoomForHomeRoute();

/** The way back along the trail that is being recorded: a route called "(Home)" with points of its
 *  own, from the last to the first. They are given in the order in which the boat was there. Takes the
 *  place of the one before; without points that stays. Ends at the first that finds no room. */
tStoredRoute StoreHomeRoute(std::span<const tMercatorPoint> points, std::int32_t time);
