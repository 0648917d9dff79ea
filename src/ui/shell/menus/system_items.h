#pragma once

/** The menu items of the unit itself: screen, sounds, language, storage, network. */
void AddSystemItems();
