#pragma once

/** Takes all waypoints, routes, trails and icons out of the unit, and the list of the places that the
 *  user went to last. All but that list is written to a new file "Data.usr", "Data 2.usr"... beside the
 *  unit's own files before; when that fails everything stays, and it says false. With `trailsAreDemos`
 *  trails alone are not worth a file. */
bool EraseUserDataForDemo(bool trailsAreDemos);
