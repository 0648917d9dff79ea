#pragma once

#include <cstdint>

class tWindow;

/** "Graphic Viewer": a JPEG picture, no larger than the screen, which the arrows move. */
void OpenPictureViewer(tWindow& opener, std::int32_t fileId);
