#pragma once

class tCanvas;

/** For the service department: what both channels go by, over the chart. Nothing unless the test
 *  options ask for it. */
void DrawSonarParameters(tCanvas& canvas, int left, int top);
