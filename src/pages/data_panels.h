#pragma once

/** The small pages that stand beside a map: one reading in large figures, the course deviation
 *  indicator, and the limits of the depth alarms. "Customize" chooses what the first two show. */
void AddDataPanels();
