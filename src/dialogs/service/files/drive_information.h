#pragma once

class tWindow;

/** "Drive Information": label and size of a card, which the user may rename and format there. */
void OpenDriveInformation(tWindow& opener, int drive);
