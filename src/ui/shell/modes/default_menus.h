#pragma once

#include <span>

struct tDefaultMenu {
  int menu;
  std::span<const int> items;
};

/** The menus that this model has from the start. Items that do not apply to it are left out when a
 *  menu opens. */
std::span<const tDefaultMenu> DefaultMenus(bool withGps);
