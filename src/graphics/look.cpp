#include "graphics/look.h"

namespace {

// Day: cool light grounds and near-black ink, one blue for what is chosen, warm colours only for
// what wants attention. High contrast: black, white and full colours, for the sun on the glass.
// Night: warm and dim on black, hardly any blue, so that eyes stay used to the dark; brightness
// alone tells what matters.
// clang-format off
constexpr tLook kLooks[] = {
    //                            day        high      night
    {kColourPaper,              0xFFFFFF, 0xFFFFFF, 0x783010},
    {kColourInk,                0x000000, 0x000000, 0x000000},
    {kColourSeparator,          0xA0B0C0, 0xA0A0A0, 0x703820},
    {kColourSubdued,            0x506070, 0x303030, 0xB06038},
    {kColourPage,               0xF8F8F8, 0xFFFFFF, 0x080808},
    {kColourWindow,             0xE0E8F0, 0xFFFFFF, 0x180C08},
    {kColourText,               0x101820, 0x000000, 0xE88040},
    {kColourTextOutline,        0xFFFFFF, 0xFFFFFF, 0x000000},
    {kColourSelectedText,       0xFFFFFF, 0xFFFFFF, 0xFFA060},
    {kColourSelectedGround,     0x0860B0, 0x0000A0, 0x702010},
    {kColourHintGround,         0xF0DC60, 0xFFFF00, 0x805010},
    {kColourHintText,           0x101820, 0x000000, 0xFFE0C0},
    {kColourRestingText,        0x101820, 0x000000, 0xD07040},
    {kColourRestingGround,      0xA8C8E8, 0xC0C0C0, 0x401810},
    {kColourGreyedText,         0x788898, 0x606060, 0x784028},
    {kColourGreyedShadow,       0xFFFFFF, 0xFFFFFF, 0x000000},
    {kColourGreyedSelected,     0xC8DCF0, 0xC0C0E0, 0xD07848},
    {kColourGreyedSelectedGround, 0x0860B0, 0x0000A0, 0x702010},
    {kColourFishLabel,          0xFFFFFF, 0xFFFFFF, 0xFFA060},
    {kColourFishLabelOutline,   0x000000, 0x000000, 0x000000},
    {kColourPanel,              0xC8D8E8, 0xE0E0E0, 0x201008},
    {kColourWaterTemperature,   0x0850A8, 0x0000C0, 0xA06880},
    {kColourTemperature2,       0x109850, 0x008000, 0x688028},
    {kColourTemperature3,       0xD06810, 0xC04000, 0xD08828},
    {kColourZoomBox,            0x2878A8, 0x0060A0, 0x502830},
    {kColourZoneAlarm,          0xE03830, 0xFF0000, 0xA81810},
    {kColourDepthCursor,        0xF04018, 0xFF0000, 0xE05020},
    {kColourNoMap,              0xC8D8E8, 0xE0E0E0, 0x302828},
    {kColourMapCursorGap,       0xFFFFFF, 0xFFFFFF, 0x000000},
    {kColourMapCursor,          0x101820, 0x000000, 0xE07840},
    {kColourNewTrail,           0x4048B0, 0x0000FF, 0xA86048},
    {kColourCourse,             0xD81848, 0xFF0000, 0xFF4030},
    {kColourRouteLeg,           0x981850, 0x800080, 0xA83850},
    {kColourGrid,               0x18A858, 0x00A000, 0x506820},
    {kColourRangeRing,          0x684898, 0x600090, 0x905050},
    {kColourMeasure,            0xE06800, 0xE04000, 0xE08020},
    {kColourMapCoverage,        0xF0F0C8, 0xF0F0C0, 0x282010},
    {kColourMapFill16,          0xB0D8F0, 0xC0E8F0, 0x101828},
    {kColourMapText,            0x101820, 0x000000, 0xE08048},
    {kColourMapTextOutline,     0xFFFFFF, 0xFFFFFF, 0x000000},
    {kColourMapOutline,         0x607890, 0x404040, 0x684028},
    {kColourHighlight,          0xF86000, 0xFF0000, 0xFF8038},
    {kColourSteeringRing2,      0x506070, 0x303030, 0x904828},
    {kColourSteeringLabel,      0x101820, 0x000000, 0xE07840},
    {kColourSteeringRing,       0xB0C0D0, 0xC0C0C0, 0x401810},
    {kColourHighwayCentre,      0x0860B0, 0x0000FF, 0xC06838},
    {kColourHighwayEdge,        0x384858, 0x000000, 0x904828},
    {kColourBearingPointer,     0xD81848, 0xFF0000, 0xE03020},
    {kColourBearingPointer2,    0x800820, 0x800000, 0x801810},
    {kColourSteeringGround,     0xF0F0F0, 0xFFFFFF, 0x080808},
    {kColourHighwayScaleGround, 0xFFFFFF, 0xFFFFFF, 0x402818},
    {kColourHighwayScaleText,   0x101820, 0x000000, 0xE07840},
    {kColourStatusOff,          0xC8D8E8, 0xE0E0E0, 0x201008},
    {kColourStatusOn,           0x80D898, 0x40FF40, 0x383008},
    {kColourSatelliteUsed,      0x107840, 0x006000, 0xA08830},
    {kColourSatelliteUnused,    0x788898, 0x808080, 0x884830},
    {kColourSatelliteFrame,     0x384858, 0x000000, 0x904828},
    {kColourSkyCross,           0xA8B8C8, 0xA0A0A0, 0x482010},
    {kColourStatusOffFrame,     0x8898A8, 0x808080, 0x482010},
    {kColourStatusOnFrame,      0x107840, 0x006000, 0xA08830},
    {kColourRising,             0x3888D0, 0x0060FF, 0xC86838},
    {kColourFalling,            0xE09840, 0xFF8000, 0x702810},
    {kColourChartOutline,       0xA04898, 0xA000A0, 0x884060},
};

constexpr tPaletteStart kPaletteStart[] = {
    // The sixteen that users choose trails and marks from.
    {0x000000, kDimmed}, {0x000080, 0x302858}, {0x008000, kDimmed}, {0x008080, kDimmed},
    {0x800000, kDimmed}, {0x800080, kDimmed}, {0x808000, kDimmed}, {0xC0C0C0, kDimmed},
    {0x808080, kDimmed}, {0x0000FF, kDimmed}, {0x00FF00, kDimmed}, {0x00FFFF, kDimmed},
    {0xFF0000, 0xC82018}, {0xFF00FF, kDimmed}, {0xFFFF00, kDimmed}, {0xFFFFFF, 0xD09068},
    // Grounds of maps: water deep and shallow, built-up, wood, drying, land.
    {0x8CC8F0, 0x101828}, {0xB8E0F0, 0x182038}, {0xD8D0C8, 0x302018}, {0xC8E0B0, 0x182010},
    {0xE0D8A0, 0x302818}, {0xF0F0C0, 0x282010},
    // Greys, and the dark green and grey of the radar's rings and zones.
    {0x181818, kDimmed}, {0x303030, kDimmed}, {0x484848, kDimmed}, {0x606060, kDimmed},
    {0x989898, kDimmed}, {0x006000, kDimmed}, {0xB0B0B0, kDimmed}, {0xD8D8D8, kDimmed},
    {0x404040, kDimmed}, {0xE8E8E8, kDimmed},
};
// clang-format on

}  // namespace

std::span<const tLook> Looks() { return kLooks; }
std::span<const tPaletteStart> PaletteStart() { return kPaletteStart; }
