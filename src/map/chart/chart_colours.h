#pragma once

#include "graphics/pixmap.h"
#include "map/chart_engine/file/chart_file.h"
#include "map/chart_engine/surface/surface.h"

/** Gives the charts' entries of the palette the colours for a format, for the first window's kind of
 *  symbols, and for the display mode. */
void LoadChartColours(chart::tFormat format);

/** Turns what the engine has drawn into screen pixels. The surface is as large as the picture, and
 *  `margin` pixels more on every side. */
void CopyChartToPicture(const chart::tSurface& surface, int margin, chart::tFormat format,
                        const tPixmap& picture);
