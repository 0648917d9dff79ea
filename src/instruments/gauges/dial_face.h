#pragma once

class tCanvas;
struct tDialDesign;

/** All of a dial that does not move, into the top left corner of the canvas. */
void DrawDialFace(tCanvas& canvas, const tDialDesign& dial);
