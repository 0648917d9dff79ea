#pragma once

/** The menu items of the unit itself: screen, sounds, storage, network. */
void AddSystemItems();
