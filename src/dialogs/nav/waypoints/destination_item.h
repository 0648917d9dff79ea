#pragma once

/** The menu item that tells of the place at the end of the leg. */
void AddDestinationItem();
