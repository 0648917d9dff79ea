#pragma once

/** True while the calling thread initialises a function-local static. It holds the compiler's guard
 *  then, on which a second task would wait with the baton in its hand: so it must not give way. */
bool IsInitialisingStatic();
