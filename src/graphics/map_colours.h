#pragma once

#include <cstdint>

/** The palette entries that map files draw with. Files hold the numbers, so they never change. */
enum tMapColour : int {
  kMapGround = 32,  // as kColourMapCoverage, the land of the world
  kMapBuiltUp,
  kMapWorks,
  kMapPark,
  kMapWood,
  kMapGrass,
  kMapSand,
  kMapShallows,
  kMapPier,
  kMapBuilding,
  kMapBuildingEdge,
  kMapCoast,
  kMapRiver,
  kMapMainRoadEdge,
  kMapContour,
  kMapBorder,
  kMapProvince,
  kMapRailway,
  kMapPath,
  kMapRoadEdge,
  kMapStreet,
  kMapMainRoad,
  kMapHighway,
  kMapHighwayEdge,
  kMapInk,
  kMapSoftInk,
  kMapWaterInk,
  kMapHalo,
  kMapSignBlue,  // signs and symbols
  kMapSignGreen,
  kMapSignRed,
  kMapSignOrange,
  kMapSignPurple,
  kMapSignBrown,
  kMapSignSlate,
  kMapSignInk,
  kColourSpread,  // 100 entries spread over all colours, for maps with other needs
};

struct tMapLook {
  tMapColour entry;
  std::uint32_t day;
  std::uint32_t night;
};

// Quiet land, clear water, and roads that are the warmer the more they matter.
// clang-format off
inline constexpr tMapLook kMapLooks[] = {
    {kMapGround,        0xF0F0C8, 0x282010},
    {kMapBuiltUp,       0xF0E0C0, 0x302418},
    {kMapWorks,         0xE8D8D0, 0x302020},
    {kMapPark,          0xD0E8A8, 0x202810},
    {kMapWood,          0xB0D898, 0x182810},
    {kMapGrass,         0xE0F0B8, 0x242810},
    {kMapSand,          0xF0E098, 0x403018},
    {kMapShallows,      0x88C0F0, 0x182040},
    {kMapPier,          0xC8C0B0, 0x483020},
    {kMapBuilding,      0xE0D0B8, 0x482C1C},
    {kMapBuildingEdge,  0xC0A890, 0x583820},
    {kMapCoast,         0x5880A8, 0x485070},
    {kMapRiver,         0x80B0E0, 0x283860},
    {kMapMainRoadEdge,  0xC89838, 0x684820},
    {kMapContour,       0xD8C090, 0x503820},
    {kMapBorder,        0xA06888, 0x784040},
    {kMapProvince,      0xD0B8A8, 0x483020},
    {kMapRailway,       0x989898, 0x584030},
    {kMapPath,          0xA08058, 0x604028},
    {kMapRoadEdge,      0xA89880, 0x503828},
    {kMapStreet,        0xFFFFFF, 0x604028},
    {kMapMainRoad,      0xFFE070, 0x805820},
    {kMapHighway,       0xF8A050, 0xA05020},
    {kMapHighwayEdge,   0xB06028, 0x703818},
    {kMapInk,           0x282828, 0xD88850},
    {kMapSoftInk,       0x686050, 0xB07040},
    {kMapWaterInk,      0x2058A0, 0x8878A8},
    {kMapHalo,          0xFFFFF0, 0x100800},
    {kMapSignBlue,      0x2060B0, 0x402850},
    {kMapSignGreen,     0x208048, 0x304018},
    {kMapSignRed,       0xC83030, 0x801810},
    {kMapSignOrange,    0xD87018, 0x804010},
    {kMapSignPurple,    0x8050A0, 0x582840},
    {kMapSignBrown,     0x886038, 0x503018},
    {kMapSignSlate,     0x586878, 0x403030},
    {kMapSignInk,       0xFFFFFF, 0xE8A068},
};
// clang-format on
