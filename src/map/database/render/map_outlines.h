#pragma once

struct tMapDrawJob;

/** Paper wherever the view has a map that takes the place of others. */
void FillMapCoverage(tMapDrawJob& job);
/** Where the maps of the cards end, if the user wants to see that. */
void DrawMapOutlines(tMapDrawJob& job);
