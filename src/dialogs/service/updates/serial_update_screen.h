#pragma once

#include "dialogs/service/updates/serial_job.h"

class tWindow;

/** Runs a job with its progress on the screen, and tells how it has ended. */
void RunSerialUpdate(tWindow& opener, std::unique_ptr<tSerialJob> job);
