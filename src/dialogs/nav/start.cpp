#include "dialogs/nav/start.h"

void StartNavDialogs() {}
