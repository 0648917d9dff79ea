#pragma once

/** Sets up what the services do for windows and shell, System() (ui/toolkit/system.h), and what
 *  they prepare before the tasks start. Comes before the areas that stand on the services. */
void StartServices();
