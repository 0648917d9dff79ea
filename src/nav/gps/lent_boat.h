#pragma once

/** A recording has the boat: the real one, or that which the user sails in the simulator. She goes on
 *  from where she is, and on the way that she had. Not so in demo mode, where the recording's way is the
 *  boat's. Under the system object's mutex. */
bool IsBoatLent();
