#pragma once

#include "core/text/string.h"

/** What is known of a layer of the maps, or of a group of layers. */
struct tMapLayer {
  tString name;             // in English, as the map has it
  bool visible = true;      // the user's choice; a layer also needs its group to be visible
  bool present = false;     // on the cards that are in the unit now
  bool searchable = false;  // its objects can be found by name

  bool operator==(const tMapLayer&) const = default;

  void Fields(auto& record) { record.Text(name).Bool(visible, present, searchable); }
};
