#pragma once

/** Writes the pages and menus that this model has from the start, in the user's language, over what
 *  the page layouts hold. What the user looked at last stays chosen. */
void WriteDefaultPages();
/** After a change of what the unit shows. What the user has made of his pages stays, also of those that
 *  are not offered any more: they are only left out of the lists until they are useful again.
 *
 *  Also at each start: the unit may be new, have settings from before it had some page, or have lost its
 *  power before it had kept all that belongs together. What is as it should be costs next to nothing. */
void OfferPages();
/** Only those that have no windows. */
void AddMissingPages();
/** False for pages that this model, or the user's kind of unit, has no use for. */
bool IsPageUseful(int mode, int group);
/** Pages and menus have the map and the way to somewhere: the model knows its place, and the user has
 *  not hidden that. */
bool ShowsGpsFeatures();
