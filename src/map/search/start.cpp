#include "map/search/start.h"

void StartMapSearch() {}
