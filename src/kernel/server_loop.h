#pragma once

/** Hands each message to its server's handler. Returns at once when no server has started. */
void ServeMail();
