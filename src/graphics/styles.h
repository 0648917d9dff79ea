#pragma once

/** The numbers that drawing calls take, by name. Pages keep some of them in tables and records, so
 *  the numbers themselves never change. */

/** Colour slots of a surface. The ones marked with a logical colour rest on it: who changes such a
 *  slot puts it back, because the next drawer counts on it. */
enum tSlot : int {
  kSlotLine = 0,                   // lines, outlines, frames
  kSlotText = 1,                   // 7
  kSlotTextOutline = 2,            // 5; callout pointers too
  kSlotGreyedText = 3,             // 15
  kSlotGreyedShadow = 4,           // 16
  kSlotFill = 5,                   // 6
  kSlotBevelInnerLight = 6,        // 2; inner edge at the top and left of a sunken well
  kSlotBevelOuterLight = 7,        // 1; outer edge there, and the rim of triangles
  kSlotBevelInnerDark = 8,         // 4; inner edge at the bottom and right
  kSlotBevelOuterDark = 9,         // 3; outer edge there
  kSlotSelectedText = 10,          // 9
  kSlotSelectedGround = 11,        // 10
  kSlotRestingText = 12,           // 13; selected in a window that is not in front
  kSlotRestingGround = 13,         // 14
  kSlotGreyedSelected = 14,        // 17; greyed text on a selected row
  kSlotGreyedSelectedGround = 15,  // 18
  kSlotIconOutline = 16,
  kSlotGap = 17,  // clear bits of a pattern; kNoColour leaves the ground
};
constexpr int kSlots = 18;

/** DrawText: where the text lies about its point, and how it looks. Add what is wanted; without
 *  any, the point is the top left corner of the first line. */
enum tTextFlag : int {
  kTextPlain = 0,
  kTextCentred = 0x001,     // middle of each line at x
  kTextRight = 0x040,       // right edge of each line at x
  kTextMiddle = 0x002,      // middle of all lines together at y
  kTextBottom = 0x080,      // foot of the last line at y
  kTextBaseline = 0x100,    // letters of the last line stand on y
  kTextCapMiddle = 0x200,   // middle of the capitals at y: centred to the eye
  kTextRowTop = 0x800,      // top of the line at y, capitals in the middle of the line's height
  kTextSelected = 0x004,    // on a selected row or tab: slot 10 (boxes draw its ground, slot 11)
  kTextNotInFront = 0x010,  // with kTextSelected: slot 12, for a ground of slot 13
  kTextGreyed = 0x020,      // slot 3 with a shadow in slot 4; with kTextSelected: slot 14
  kTextOutlined = 0x400,    // each letter rimmed in slot 2, readable on any picture
  kTextMapLabel = 0x008,    // comes with map labels; changes nothing
  kTextBoxed = 0x1000,      // on a box in slot 5 with a frame in slot 0
  kTextOnGround = 0x2000,   // on a box in slot 5 without a frame
  kTextOnPoint = kTextCentred | kTextCapMiddle,
};

/** DrawBox. Corners are included. Edges are drawn inside them. Numbers without a name draw like
 *  kBoxFrame, those above 27 like kBoxFilled. */
enum tBoxStyle : int {
  kBoxFilled = 0,          // slot 5, no edge
  kBoxRaisedThin = 1,      // filled, raised by one pixel
  kBoxSelected = 2,        // the selected row or tab: slot 11
  kBoxSelectedBehind = 3,  // the same in a window that is not in front: slot 13
  kBoxRaised = 4,          // filled panel, knob or tag with a raised edge
  kBoxButton = 5,          // filled, a key to press
  kBoxButtonDown = 6,      // the same held down
  kBoxSunkenThin = 7,      // filled, sunken by one pixel
  kBoxSunken = 8,          // filled value well, edge of 2 pixels in slots 6 to 9
  kBoxSunkenSelected = 9,  // the well that has the focus
  kBoxSunkenGreyed = 10,   // the well that cannot be entered
  kBoxInnerFrame = 11,     // edge of 2 pixels, nothing filled
  kBoxGroup = 12,          // line round a group of controls, nothing filled
  kBoxPattern = 13,        // filled with the pattern picture (SetPatternBitmap)
  kBoxFrame = 14,          // one pixel in slot 0, nothing filled
  kBoxTwoTone = 15,        // frame in slot 0, filled in slot 5, inner line in slot 7
  kBoxEdged = 16,          // filled in slot 5 with an edge that stands out from it
  kBoxFrame2 = 17,         // frames of 2, 3 and 4 pixels in slot 0, nothing filled
  kBoxFrame3 = 18,
  kBoxFrame4 = 19,
  kBoxTitle = 21,          // title bar of a window: slot 11 with a line below
  kBoxCallout = 22,        // slot 5 framed in slot 0; text begins 3 pixels inside
  kBoxPanel = 25,          // window panel, and a tab joined to it
  kBoxFrameSelected = 27,  // frame of 2 pixels in slot 11, nothing filled
};
constexpr int kBoxStyles = 28;

/** DrawLine. Numbers without a name draw like kLine1. */
enum tLineStyle : int {
  kLine1 = 0,  // plain, 1 to 4 pixels wide, slot 0
  kLine2 = 1,
  kLine3 = 2,
  kLine4 = 3,
  kLinePatterned1 = 4,  // the same in the pattern of SetFillPattern: slots 0 and 17
  kLinePatterned2 = 5,
  kLinePatterned3 = 6,
  kLinePatterned4 = 7,
  kLineWide = 8,     // as wide as SetLineScale says
  kLineDotted1 = 9,  // round dots as wide, SetLineExtent apart
  kLineDotted2 = 10,
  kLineDotted3 = 11,
  kLineWidePatterned = 12,  // twice as wide as SetLineScale says
  kLineTicked = 13,       // thin, with strokes across of the line scale's length: railways, cables
  kLineDoubled = 14,      // two thin lines, the line scale apart
  kLineHighwayLeft = 17,  // edges of the steering highway: slot 0, rim in slot 5 on the outer side
  kLineHighwayRight = 18,
};

/** DrawCircle and DrawEllipse. */
enum tCircleStyle : int {
  kCircle1 = 0,          // outline, 1 pixel, slot 0
  kCirclePatterned = 1,  // outline in the pattern of SetFillPattern
  kCircle2 = 2,          // outline, 2 pixels
  kCircleRim = 3,        // outline of a picture's rim, 2 pixels, lying outside the radius
  kDisc = 4,             // filled in slot 5
  kDiscOutlined = 5,     // filled in slot 5, outline of 1 pixel in slot 0
  kDiscOutlined2 = 6,    // the same with 2 pixels
  kCircle3 = 7,          // outline, 3 pixels
};

/** FillTriangle. */
enum tTriangleStyle : int {
  kTriangleFilled = 0,    // slot 5
  kTriangleOutlined = 3,  // slot 5 with its outline in slot 0
  kTriangleRimmed = 5,    // slot 5 with a rim around it in slot 7; what is drawn first of a pair
};
