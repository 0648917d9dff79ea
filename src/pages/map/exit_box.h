#pragma once

#include "graphics/canvas.h"
#include "map/plotter/cursor_search.h"

/** The symbols that the box has room for, each once; and whether there are more. */
std::pair<std::vector<int>, bool> ShownServices(const tExitSummary& exit);

/** Beside the cursor: which exit it is, the way there, and what it offers. */
void DrawExitBox(tCanvas& canvas, const tRect& area, tScreenPoint cursor, const tExitSummary& exit,
                 const tString& way);
