#pragma once

/** Reminds the user of his duties, unless the unit stands in the factory or has no position to show.
 *  A new unit asks him for his language first. */
void ShowDisclaimer();
/** Before the tasks start: hears when he has chosen. */
void StartDisclaimer();
