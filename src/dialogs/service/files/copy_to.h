#pragma once

#include <cstdint>

class tWindow;

/** "Copy To...": a file onto another drive, under its own name and never over another file. */
void OpenCopyTo(tWindow& opener, std::int32_t fileId);
