#include "map/database/start.h"

#include "map/database/database_proxy.h"
#include "map/database/map_database.h"
#include "ui/shell/unit_steps.h"

void StartMapDatabase() {
  AddUnitStep(tUnitMoment::SettingsReset, [] { tDatabaseProxy().RequestRescan(); });
}

void DatabaseMain() { MapDatabase().Run(); }
void DatabaseDrawingMain() { MapDatabase().RunDrawing(); }
