#include "map/plotter/start.h"

#include "map/plotter/map_items.h"

void StartPlotter() { AddMapItems(); }
