#pragma once

/** The dialogs for what concerns the whole unit: language, screen, sounds, units, time. */
void AddSystemDialogs();
