#include "storage/devices/card_access.h"

void (*ShowCardAccess)(int position, tCardAccessIcon icon) = [](int, tCardAccessIcon) {};
