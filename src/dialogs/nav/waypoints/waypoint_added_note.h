#pragma once

/** Adds kWaypointAddedNote, which tells for a moment that a page has marked a place. WPT again saves the
 *  boat's position, as on every page. */
void AddWaypointAddedNote();
