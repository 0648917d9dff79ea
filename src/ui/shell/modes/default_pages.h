#pragma once

/** Writes the pages and menus that this model has from the start, in the user's language, over what
 *  the page layouts hold. What the user looked at last stays chosen. */
void WriteDefaultPages();
/** The same for a new unit, and for one whose power was cut before it had kept them all: the names of
 *  the modes are kept last, and without them the PAGES key has nothing to offer. */
void CompletePages();
/** Only those that have no windows. */
void AddMissingPages();
/** Pages and menus have the map and the way to somewhere: the model knows its place, and the user has
 *  not hidden that. */
bool ShowsGpsFeatures();
/** Only gives pages their names in the user's language; what the user made of them stays. */
void NamePages();
