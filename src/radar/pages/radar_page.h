#pragma once

// Each adds its window to the factory.
void AddRadarPage();
/** The page opens it when the user begins to move a bearing line and a range marker. */
void AddMarkerSelector();
