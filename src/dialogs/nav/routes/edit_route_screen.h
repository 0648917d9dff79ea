#pragma once

#include <functional>

class tWindow;

/** A route's name and points; kNoItem makes a new one. `onStored` gets its number when the user
 *  leaves. */
void EditRoute(tWindow& parent, int route, std::function<void(int route)> onStored = {});

/** kNoItem while the unit follows none. */
int FollowedRoute();

/** Opened by its key, the screen shows the route that is followed. */
void AddEditRouteScreen();
