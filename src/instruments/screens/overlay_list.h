#pragma once

/** "Overlay Data Shown": the boxes of the page under it, to size, edit and add to. */
void AddOverlayList();
