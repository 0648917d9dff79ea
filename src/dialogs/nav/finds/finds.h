#pragma once

/** Adds the screens that find places, and those that tell of them, to the window factory. */
void AddFindScreens();

// Each beside its screen.
void AddMapCategoriesScreen();
void AddCategoryPicker();
void AddFindByMenu();
void AddRecentFindsScreen();
void AddFindAddressScreen();
void AddFindStreetsScreen();
void AddFindExitScreen();
void AddExitInfoScreen();
void AddChartObjectScreens();
