#pragma once

class tCanvas;

/** What a display is judged by, each over the whole screen. */
enum class tLcdPattern { ColourBars, TestCard, Green, MovingStripes, Water, Land, Gray };
constexpr int kLcdPatterns = 7;

/** Stripes that move go one pixel further with each phase. */
void DrawLcdPattern(tCanvas& canvas, tLcdPattern pattern, int phase);
