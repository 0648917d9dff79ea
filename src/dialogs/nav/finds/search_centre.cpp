#include "dialogs/nav/finds/search_centre.h"

#include "map/plotter/shown_map.h"
#include "nav/present.h"

tSearchCentre tSearchCentre::Now() {
  const tShownMap map = ShownMap();
  return map.cursorShown ? tSearchCentre{tLatLon(map.cursor), false} : Boat();
}

tSearchCentre tSearchCentre::Boat() {
  const tGpsFix fix = PresentNow().nav.fix;
  return {fix.Position(), true, fix.course};
}
