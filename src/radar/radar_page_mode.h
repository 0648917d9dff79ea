#pragma once

/** What the arrows do on the radar page. Menus and dialogs choose it before they give way to it. */
enum class tRadarPageMode {
  Normal = 0,
  MoveMarkers = 1,  // bearing line and range marker
  MovePicture = 2,
  AlignHeading = 3,
};

tRadarPageMode GetRadarPageMode();
void SetRadarPageMode(tRadarPageMode mode);
/** Back to Normal from MoveMarkers; any other mode stays. */
void EndEblVrmMode();
