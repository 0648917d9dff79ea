#pragma once

/** Opens a closed port, sends a pattern and compares what a loopback plug brings back. */
bool PassesLoopback(int port);
