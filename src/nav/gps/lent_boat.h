#pragma once

/** A recording has the boat that the user sails in the simulator. She goes on from where it took her
 *  over, and on the way that she had. Not so in demo mode, where the recording's way is the boat's. */
bool IsBoatLent();
