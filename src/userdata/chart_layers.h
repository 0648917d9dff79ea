#pragma once

/** The layers of the vector charts, which the user shows and hides like those of the maps
 *  (layer_table.h). The charts have no definitions of their own. */
inline constexpr const char* kChartLayerGroup = "Thalassor";
inline constexpr const char* kChartLayerNames[] = {"Coastline",     "Text",  "Depth Contours",
                                                   "Nav Aids",      "Ports", "Tides & Currents",
                                                   "Spot Soundings"};
