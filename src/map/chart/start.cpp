#include "map/chart/start.h"

void StartCharts() {}
