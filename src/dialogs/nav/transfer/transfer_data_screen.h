#pragma once

/** Carries the user's data and the layouts of his pages to a memory card, and back. */
void AddTransferDataScreen();
