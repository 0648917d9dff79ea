#pragma once

#include <optional>
#include <string>
#include <vector>

#include "make_map/writer/geometry.h"

/** How things of one kind look and which fields their records have. Scales are metres on the ground
 *  for a pixel, colours palette indexes. */
namespace mapmaker {

enum class tType { Point = 1, Road = 2, Area = 3, Grid = 4, Tile = 6 };

enum tPointField : uint32_t {
  kPointName = 0x1,
  kPointSymbol = 0x2,
  kPointVertices = 0x8,
  kPointVertex = 0x10,
  kPointPlace = 0x20,
  kPointHighway = 0x40,
  kPointNumbers = 0x80,
  kPointExit = 0x100,
  kPointNameId = 0x200,
  kPointNameIds = 0x400,
  kPointSecondNameIds = 0x1000,
  kPointTideStation = 0x2000,
  kPointCurrentStation = 0x4000,
  kPointAddressLine = 0x10000,
  kPointPhoneLine = 0x20000,
};

enum tRoadField : uint32_t {
  kRoadName = 0x1,
  kRoadStreet = 0x2,
  kRoadStreets = 0x4,
  kRoadHeight = 0x8,
  kRoadVertices = 0x20,  // without it the steps are half a byte each
  kRoadPlace = 0x40,
  kRoadPlaces = 0x80,
  kRoadNameId = 0x100,
  kRoadNameIds = 0x200,
  kRoadSymbols = 0x800,
};

enum tAreaField : uint32_t {
  kAreaName = 0x1,
  kAreaRings = 0x4,
  kAreaHeight = 0x8,
  kAreaPlace = 0x10,
};

enum tTileField : uint32_t {
  kTileHead = 0xCE,  // what it shows, coding, size, lowest and highest
  kTileWeights = 0x400,
  kTileData = 0x800,
  kTileMask = 0x1000,
};

enum tVertexField : uint32_t {
  kVertexPosition = 0x1,
  kVertexHeight = 0x2,
  kVertexAngle = 0x4,
  kVertexPriority = 0x8,
  kVertexHouses = 0x20,
};

enum tSearchFlag : int { kOffered = 1, kSearchable = 2, kNearestLine = 4 };
enum tShowFlag : int { kNeverDrawn = 1, kGroupStartsHidden = 2, kLayerStartsHidden = 0x10 };

/** Where a label lies about its point. */
enum tLabelFlag : int {
  kLabelBelow = 0x01,
  kLabelAbove = 0x02,
  kLabelMiddle = 0x04,
  kLabelToTheRight = 0x10,
  kLabelToTheLeft = 0x20,
  kLabelCentred = 0x40,
};

constexpr int kNoFill = 0xFF;
constexpr int kNoSymbol = 0xFFFF;
constexpr int kAnySubLevel = 255;
constexpr double kWidestScale = 1e6;

struct tPointStyle {
  int symbol = kNoSymbol;
  int leastPriority = 0;
  int labelFlags = 0;  // 0: no label
  int textSize = 0;
  int textColour = 0;
  int haloColour = 0;
  tPoint labelOffset{};  // pixels right and down
  std::optional<int> boxColour{};
};

enum class tWidth { Pixels = 0, Metres = 1, MetresInset = 2 };
enum class tLineType { Plain = 0, Dotted = 2, Ticked = 4, Doubled = 5 };

struct tLineStyle {
  int colour = 0;
  int width = 1;
  tWidth unit = tWidth::Pixels;
  int leastPixels = 0;
  int insetPixels = 0;
  uint32_t pattern = 0;
  int patternLength = 0;  // 0: unbroken
  tLineType type = tLineType::Plain;
};

struct tAreaStyle {
  int fill = kNoFill;
  std::optional<tLineStyle> outline{};
  int patternSymbol = kNoSymbol;
};

/** A style with the scales, down to `smallest`, that it serves. A band begins where the one before
 *  ends, or with it when its sub-level is higher. */
template <class tStyle>
struct tBand {
  tStyle style;
  double smallest = 0;
  int subLevel = 0;
};

struct tDefinition {
  tType type = tType::Point;
  std::string group{};
  std::string layerName{};
  int layer = 0;
  double largest = kWidestScale;
  double smallest = 0;
  int subLevels = 1;
  int searchFlags = 0;
  int showFlags = 0;
  /** What each record carries: tPointField, tRoadField, tAreaField or tTileField, by the type. */
  uint32_t fields = 0;
  uint32_t vertexFields = kVertexPosition;
  int metresPerUnit = 1;
  std::vector<tBand<tPointStyle>> pointBands{};
  /** A card's file of place names translates them. */
  bool hasTranslatedNames = false;
  std::vector<tBand<tLineStyle>> roadBands{};
  std::vector<tBand<tAreaStyle>> areaBands{};
  /** With kRoadSymbols: the definitions of the points that the renderer strews along a road. */
  std::vector<int> roadSymbols{};
};

struct tSymbol {
  int width = 0;
  int height = 0;
  tPoint hotSpot{};
  std::vector<uint8_t> pixels{};  // rows from the top; 255 is clear
};

}  // namespace mapmaker
