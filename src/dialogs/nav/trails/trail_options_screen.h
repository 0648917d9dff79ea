#pragma once

class tWindow;

/** When the boat's position becomes a point of the active trail. Closing the screen stores it. */
void OpenTrailOptions(tWindow& parent);
