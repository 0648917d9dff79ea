#pragma once

/** A file that was opened for reading is idle while its holder only keeps it for the next time. It
 *  then stands in nobody's way: whoever deletes or shortens the file drops the handle, as the
 *  pulling of its card would. False when the handle is dropped; it still has to be closed. */
bool FatSetIdle(int handle, bool isIdle);
