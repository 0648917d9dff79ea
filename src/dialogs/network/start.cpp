#include "dialogs/network/start.h"

void StartNetworkDialogs() {}
