#pragma once

/** Reminds the user of his duties, unless the unit stands in the factory or has no position to show.
 */
void ShowDisclaimer();
