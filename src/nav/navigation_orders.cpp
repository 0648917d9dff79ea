#include "nav/navigation_orders.h"

namespace {
tNavigationOrders none;
tNavigationOrders* current = &none;
}  // namespace

tNavigationOrders& NavigationOrders() { return *current; }
void SetNavigationOrders(tNavigationOrders* orders) { current = orders ? orders : &none; }
