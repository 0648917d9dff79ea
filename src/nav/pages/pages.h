#pragma once

/** The pages that show where the unit is. */
void AddPositionPages();
