#include "map/plotter/cursor_search.h"

namespace {
tCursorSearch gQuiet;
tCursorSearch* gSearch = &gQuiet;
}  // namespace

tCursorSearch& CursorSearch() { return *gSearch; }
void SetCursorSearch(tCursorSearch* search) { gSearch = search ? search : &gQuiet; }
