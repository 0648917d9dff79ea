#pragma once

#include <atomic>

/** Echo of the trace for a PC on serial port 1. Off; a debugger switches it on. */
extern std::atomic<bool> gDebugEcho;

/** Sends the lines that have come since the last call, while the debug mode is on as well. For the
 *  timer. */
void DbgFlush();
/** Sends a text at once, without the trace. */
void DbgSend(const char* text);
void DbgSendCode(const char* text, int code);
