#pragma once

#include "core/ref.h"

class tOverlayEditor;
class tWindow;
struct tDeviceDataIdent;

/** "Data Information" for one box of a page: what it shows, and its size, style, caption and place.
 *  While the user moves it, the opener is hidden too. */
void OpenDataInformation(const tRef<tWindow>& opener, const tOverlayEditor& editor, int index);

/** The same for a reading of a device, which has only its description and its caption. */
void OpenDataInformation(const tRef<tWindow>& opener, const tDeviceDataIdent& item);
