#include "dialogs/nav/start.h"

#include "dialogs/nav/own_data_screens.h"

void StartNavDialogs() { AddOwnDataScreens(); }
