#pragma once

#include <string>

/** A line for the trace that whoever started the program should read as well: it also goes to
 *  stderr. */
void TraceAndTell(const std::string& line);
