#pragma once

#include "bench/helm/helm.h"

/** Presses random keys, single and together, short and long, but PWR never long enough to switch
 *  off. Ends the script when the unit shows nothing any more or does not hear its keys. The same
 *  seed gives the same presses. */
void LetMonkeyPlay(int presses, unsigned seed);

/** The same without waiting for the unit: keys and ticks come while its tasks are in the middle of
 *  their work, as on a slow PC. No two runs are alike. */
void LetMonkeyRush(int presses, unsigned seed);
