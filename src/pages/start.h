#pragma once

/** The pages that show where the unit is and where it goes. Once, before the tasks start. */
void StartPages();
