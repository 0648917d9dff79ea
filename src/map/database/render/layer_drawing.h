#pragma once

struct tMapDrawJob;

/** What the chosen maps of a prepared view have in the job's layer. */
void DrawLayer(tMapDrawJob& job);
