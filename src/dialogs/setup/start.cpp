#include "dialogs/setup/start.h"

#include "dialogs/setup/system_dialogs.h"

void StartSetupDialogs() { AddSystemDialogs(); }
