#pragma once

#include <array>
#include <cstdint>

/** Logical colours: what a colour is for. The colour scheme (day, high contrast, night, user) says
 *  what each looks like; tCanvas::SetLogicalColor takes them. Those without a name are free. */
enum tLogicalColour : int {
  kColourNone = 0,         // transparent: face of a dial that lets the page through
  kColourPaper = 1,        // white: bright dial faces, chart grounds, light edge of frames
  kColourInk = 2,          // black: bezel edges, dark dial faces, texts on bright ones
  kColourSeparator = 3,    // lines between panels, zero levels, ticks on coloured faces
  kColourSubdued = 4,      // side remarks ("Working", "No Data"), dashed edges, dark edge of frames
  kColourPage = 5,         // ground of pages and value boxes
  kColourWindow = 6,       // ground of windows and controls; slot 5 rests on it
  kColourText = 7,         // text and lines; slot 1 rests on it
  kColourTextOutline = 8,  // rim that makes kColourText readable on pictures
  kColourSelectedText = 9,
  kColourSelectedGround = 10,  // also bars of sliders and the frame of a box that is moved
  kColourHintGround = 11,      // hints and callouts; the "minor" zone of gauges
  kColourHintText = 12,
  kColourRestingText = 13,  // selected in a window that is not in front
  kColourRestingGround = 14,
  kColourGreyedText = 15,
  kColourGreyedShadow = 16,
  kColourGreyedSelected = 17,
  kColourGreyedSelectedGround = 18,
  kColourFishLabel = 26,
  kColourFishLabelOutline = 27,
  kColourPanel = 28,             // flasher panel, amplitude scope
  kColourWaterTemperature = 31,  // also the blue dial
  kColourTemperature2 = 32,      // green; the "normal" zone of gauges
  kColourTemperature3 = 33,
  kColourZoomBox = 34,
  kColourZoneAlarm = 35,
  kColourDepthCursor = 36,
  kColourNoMap = 38,  // map area without a picture
  kColourMapCursorGap = 39,
  kColourMapCursor = 40,
  kColourNewTrail = 42,
  kColourCourse = 43,  // course line of the active leg; needles; the "major" zone
  kColourRouteLeg = 44,
  kColourGrid = 45,
  kColourRangeRing = 46,
  kColourMeasure = 47,
  kColourMapCoverage = 48,  // paper under the features of a map
  kColourMapFill16 = 49,
  kColourMapText = 65,
  kColourMapTextOutline = 66,
  kColourMapOutline = 69,
  kColourHighlight = 70,  // rim of marked icons and objects
  kColourSteeringRing2 = 71,
  kColourSteeringLabel = 72,
  kColourSteeringRing = 73,
  kColourHighwayCentre = 74,
  kColourHighwayEdge = 75,
  kColourBearingPointer = 76,
  kColourBearingPointer2 = 77,
  kColourSteeringGround = 78,
  kColourHighwayScaleGround = 79,
  kColourHighwayScaleText = 80,
  kColourStatusOff = 81,
  kColourStatusOn = 82,
  kColourSatelliteUsed = 83,
  kColourSatelliteUnused = 84,
  kColourSatelliteFrame = 85,
  kColourSkyCross = 86,
  kColourStatusOffFrame = 87,
  kColourStatusOnFrame = 88,
  kColourRising = 97,   // tide rising, flood current
  kColourFalling = 98,  // tide falling, ebb current
  kColourChartOutline = 99,
};
constexpr int kLogicalColours = 100;

/** Palette indexes that stay what they are; tCanvas::SetColor takes them. The first sixteen are the
 *  colours that users choose from, named by ColourName (graphics.h). */
enum tPaletteColour : int {
  kBlack = 0,
  kBlue = 1,
  kGreen = 2,
  kCyan = 3,
  kRed = 4,
  kMagenta = 5,
  kYellow = 6,
  kLightGray = 7,
  kDarkGray = 8,
  kLightBlue = 9,
  kLightGreen = 10,
  kLightCyan = 11,
  kLightRed = 12,
  kLightMagenta = 13,
  kLightYellow = 14,
  kWhite = 15,
  kMapWater = 16,
  kMapLand = 21,
  kRadarColours = 168,    // 4 entries, the radar's
  kChartColours = 172,    // 16 entries, the vector charts'
  kSonarColours = 188,    // 65 entries, the sonar's
  kFillSlotColour = 253,  // writes the marks of pixel.h
  kLineSlotColour = 254,
};

/** Palette index that draws nothing: gaps of patterned lines, clear pixels of pictures. */
constexpr int kNoColour = 255;

/** Palette indexes of the logical colours. */
using tColourScheme = std::array<std::uint8_t, kLogicalColours>;
