#pragma once

class tCanvas;

/** For developers: the newest lines of the trace, and how busy the tasks are, over everything. */
void DrawTraceOverlay(tCanvas& canvas);
