#include "radar/start.h"

#include "radar/radar_items.h"

void StartRadar() { AddRadarItems(); }
