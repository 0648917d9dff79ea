#pragma once

/** "Internal System Information": mailboxes, heap and the debug trace, for technicians. Hidden keys
 *  on the box with the software version open it. */
void AddSystemInformation();
