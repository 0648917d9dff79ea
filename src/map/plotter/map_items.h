#pragma once

/** The maps' entries of the menus. */
void AddMapItems();
