#pragma once

/** Vector charts on the map. Once, before the tasks start. */
void StartCharts();
