#pragma once

#include "core/byte_array.h"

class tWindow;

/** Sends a frame (services/pclink/pc_frame.h) to another unit as soon as the port is free. No window
 *  shows it and no answer is awaited; only a failure is told, in a box of the owner. */
void SendFrameInBackground(tWindow& owner, tByteArray frame);

/** Before the tasks start. */
void StartFileSender();
