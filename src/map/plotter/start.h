#pragma once

/** The user's own data on the map. Once, before the tasks start. */
void StartPlotter();
