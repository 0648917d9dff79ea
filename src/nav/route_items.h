#pragma once

/** The menus' entries for routes, waypoints, trails and finding the way. */
void AddRouteItems();
