#pragma once

#include <functional>

/** Work that would hold up the task that asks for it: runs later on a task of its own at low
 *  priority, one job after the other. */
void RunInBackground(std::function<void()> job);
