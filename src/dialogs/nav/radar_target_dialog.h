#pragma once

/** kRadarTargetDialog: the name, symbol and colour of the target under the map's cursor. */
void AddRadarTargetDialog();
