#pragma once

struct tAtlasCatalogue;

/** Enters the layers of the maps, and of the vector charts, in the user's table, new ones as shown or
 *  hidden as they start; and tells each map which of its definitions he wants to see. Under the write
 *  lock. */
void ScanLayers(tAtlasCatalogue& catalogue);
