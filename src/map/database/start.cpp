#include "map/database/start.h"

void StartMapDatabase() {}
