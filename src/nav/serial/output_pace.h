#pragma once

#include "nav/serial/serial_settings.h"

/** Seconds from one round of output sentences to the next: a slow port gets them less often. */
int SecondsBetweenOutputs(const tSerialPortSettings& ports);
