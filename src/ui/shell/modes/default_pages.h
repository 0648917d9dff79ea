#pragma once

/** Writes the pages and menus that this model has from the start, in the user's language, over what
 *  the page layouts hold. What the user looked at last stays chosen. */
void WriteDefaultPages();
/** Only those that have no windows. */
void AddMissingPages();
/** Only gives pages their names in the user's language; what the user made of them stays. */
void NamePages();
