#pragma once

#include "bench/helm/helm.h"

/** Presses random keys, single and together, short and long, but PWR never long enough to switch
 *  off. Ends the script when the unit shows nothing any more or does not hear its keys. The same
 *  seed gives the same presses. */
void LetMonkeyPlay(int presses, unsigned seed);
