#pragma once

#include <cstdint>

class tWindow;

/** "File Information": what a file is, and all that can be done with it. What starts or stops a
 *  recording, or changes the sonar's colours, closes the opener too, so that it can be seen. */
void OpenFileInformation(tWindow& opener, std::int32_t fileId);
