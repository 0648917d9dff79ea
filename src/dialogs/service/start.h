#pragma once

/** Files, updates and the factory's tests: their screens. Once, before the tasks start. */
void StartServiceDialogs();
