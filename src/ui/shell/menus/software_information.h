#pragma once

class tMenuItemWindow;

/** Product, version and build in a box over the menus. */
void ShowSoftwareInformation(tMenuItemWindow& item);
