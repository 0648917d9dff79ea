#pragma once

/** Sets the shell up before the tasks start: its windows, its menu items, and what windows reach as
 * Shell(). */
void StartShell();
