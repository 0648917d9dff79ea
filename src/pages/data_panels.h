#pragma once

/** The small pages that stand beside a map: one reading in large figures, the course deviation
 *  indicator, and the limits of the depth alarms. "Customize" chooses what the first two show. */
void AddDataPanels();

/** How far to the right of the middle the course line is drawn, on a scale that is so many pixels
 *  wide. It stops at the scale's ends. */
int CdiOffset(double crossTrackError, double fullScale, int pixels);
