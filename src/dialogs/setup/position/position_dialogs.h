#pragma once

/** How positions are written: each of these keeps its part of kPositionSettings. */
void AddCoordSystemScreens();
void AddLoranTdScreen();
void AddMapDatumScreen();
void AddMapFixScreen();
