#include "dialogs/nav/finds/finds.h"

void AddFindScreens() {
  AddMapCategoriesScreen();
  AddCategoryPicker();
  AddFindByMenu();
  AddRecentFindsScreen();
  AddFindAddressScreen();
  AddFindStreetsScreen();
  AddFindExitScreen();
  AddExitInfoScreen();
  AddChartObjectScreens();
}
