#include "dialogs/service/start.h"

void StartServiceDialogs() {}
