#pragma once

#include "map/chart/chart_window.h"
#include "map/chart/open_chart.h"

struct tMapDrawJob;

/** Draws the job's layer of a window that shows charts. An nv2 chart is drawn all in its first. */
void DrawChartLayer(const tOpenChart& chart, tChartWindow& window, tMapDrawJob& job);

/** The edges of all maps of the chart, whatever the window shows. */
void DrawChartOutlines(const chart::tChartFile& file, tMapDrawJob& job);
