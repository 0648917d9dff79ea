#pragma once

/** Names the points that were made for a route "(1)", "(2)"... by their places in it, counted from
 *  its end when it is reversed. Names that the user gave them stay. The navigator hears of it. */
void RenumberRouteWaypoints(int route);
