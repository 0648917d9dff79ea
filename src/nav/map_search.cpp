#include "nav/map_search.h"

namespace {
tMapSearch none;
tMapSearch* current = &none;
}  // namespace

tMapSearch& MapSearch() { return *current; }
void SetMapSearch(tMapSearch* search) { current = search ? search : &none; }
