#include "n2k/start.h"

#include "n2k/network_items.h"
#include "n2k/traffic_log.h"

void StartNetwork() {
  AddNetworkItems();
  AddN2kTrafficLog();
}
