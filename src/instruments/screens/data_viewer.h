#pragma once

#include "core/ref.h"

class tOverlayEditor;
class tWindow;

/** The "Data Viewer" lists every reading that the unit can show. Here it marks those that have a box
 *  on the page, and ENT adds or removes one. */
void OpenDataViewer(const tRef<tWindow>& opener, const tOverlayEditor& editor);

/** Its other use, which "Customize" opens: it chooses the reading of the data panel that the user
 *  has picked. */
void AddDataPanelChoice();
