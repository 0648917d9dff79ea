#pragma once

#include "map/search/records.h"

class tWindow;

/** An exit in the user's words. */
struct tExitTexts {
  tString highway;  // "I-44"
  tString exit;     // "Exit 235B"
  tString leadsTo;
};

/** Where a service lies at its exit, and what it offers. */
void OpenExitService(tWindow& parent, const tExitService& service, const tExitTexts& exit);
