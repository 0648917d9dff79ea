#pragma once

#include <span>

#include "kernel/start.h"

/** All tasks and servers of the unit, in the order in which they start. */
std::span<const tTaskRow> TaskTable();
