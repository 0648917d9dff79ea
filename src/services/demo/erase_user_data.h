#pragma once

/** Takes all waypoints, routes and trails out of the unit. They are written to a new file
 *  "Data.usr", "Data 2.usr"... beside the unit's own files before; when that fails they stay,
 *  and it says false. With `trailsAreDemos` trails alone are not worth a file. */
bool EraseUserDataForDemo(bool trailsAreDemos);
