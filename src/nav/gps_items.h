#pragma once

/** The menus' entries for the receiver, the time and the layout of the unit's pages. */
void AddGpsItems();
