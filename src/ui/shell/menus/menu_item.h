#pragma once

#include <span>

#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_names.h"

class tMenuItemWindow;

enum class tMenuItemKind { Dialog, Command, Check, Submenu };

/** One entry of the menus: what it is called, what it explains, and what it does. Areas keep theirs
 *  in a table and add it at start-up; which menu shows an item is the page layouts' business.
 *
 *      {.id = kSystemSetupItem, .title = "System Setup",
 *       .help = "Set general configuration options.", .kind = Submenu, .submenu = kSystemMenu},
 *
 *  When the user chooses it, these happen in this order, as far as given: the question, closing the
 *  menus, `run`, and opening. */
struct tMenuItem {
  static constexpr int kNothing = -1;

  int id = 0;
  /** English; both are translated when the menu opens. */
  const char* title = "";
  const char* help = "";
  tMenuItemKind kind = tMenuItemKind::Command;

  /** Asked first; only "Yes" goes on. */
  const char* question = nullptr;
  bool closesMenus = false;
  void (*run)(tMenuItemWindow& item) = nullptr;
  tWindowKey opens = {};
  int submenu = kNothing;

  /** The mark of a check item. */
  bool (*isChecked)() = nullptr;
  /** The item beeps instead of acting. */
  bool (*isGreyed)() = nullptr;
  /** False leaves it out of its menu. */
  bool (*isListed)() = nullptr;

  /** What the item hears while its menu is open, besides changes of its own state. */
  int event = kMenuStateEvent;
  void (*onEvent)(tMenuItemWindow& item) = nullptr;
};

/** The table must stay where it is. `applies` leaves out all of it on units that lack what it is
 *  for. Of two items with one id the last holds. */
void AddMenuItems(std::span<const tMenuItem> items, bool (*applies)() = nullptr);
/** Null when there is none, or when it does not apply. */
const tMenuItem* FindMenuItem(int id);
