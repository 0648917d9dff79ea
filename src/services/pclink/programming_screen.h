#pragma once

/** Shows that the unit is taking over new software. */
void ShowProgrammingScreen(int imageBytes);
