#include "dialogs/nav/own_data_screens.h"

#include "dialogs/nav/routes/edit_route_screen.h"
#include "dialogs/nav/routes/routes_screen.h"
#include "dialogs/nav/trails/edit_trail_screen.h"
#include "dialogs/nav/trails/trails_screen.h"
#include "dialogs/nav/transfer/transfer_data_screen.h"
#include "dialogs/nav/waypoints/delete_icons_screen.h"
#include "dialogs/nav/waypoints/destination_item.h"
#include "dialogs/nav/waypoints/new_waypoint_screen.h"
#include "dialogs/nav/waypoints/symbol_picker_screen.h"
#include "dialogs/nav/waypoints/waypoint_added_note.h"
#include "dialogs/nav/waypoints/waypoint_info_screen.h"

void AddOwnDataScreens() {
  AddNewWaypointScreen();
  AddWaypointInfoScreen();
  AddWaypointAddedNote();
  AddDestinationItem();
  AddSymbolPickerScreen();
  AddDeleteIconsScreen();
  AddRoutesScreen();
  AddEditRouteScreen();
  AddTrailsScreen();
  AddEditTrailScreen();
  AddTransferDataScreen();
}
