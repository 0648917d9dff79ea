#include "radar/picture/radar_colours.h"

#include "graphics/display.h"

namespace {

using tEchoColours = std::array<tRgb, 3>;
constexpr tEchoColours kFullColour{{{0xFF, 0, 0}, {0, 0xFF, 0}, {0, 0, 0xFF}}};
constexpr tEchoColours kGreens{{{0, 0xFF, 0}, {0, 0x90, 0}, {0, 0x50, 0}}};
constexpr tEchoColours kYellows{{{0xFF, 0xFF, 0}, {0x90, 0x90, 0}, {0x50, 0x50, 0}}};
constexpr tEchoColours kIvories{{{0xFF, 0xFF, 0xC0}, {0x90, 0x90, 0x6C}, {0x50, 0x50, 0x3C}}};

// clang-format off
//                                     ground  heading  markers   ink     off zone   bar
//                                         ticks    rings    guard   selected    rim
constexpr tRadarElementColours kOnBlack{ 0,  7, 10,  8,  15,  12,  15,  0,  30,   8,  8};
constexpr tRadarElementColours kOnGray { 7,  0,  4,  0,   0,  12,   0, 15,  18,   0,  9};
constexpr tRadarElementColours kOnWhite{15,  8,  4,  8,   0,   7,   0, 15,  18,   0,  8};
constexpr tRadarElementColours kOnBlue { 9, 15, 14, 15,  15,  12,  15,  0,  30,  15,  8};
constexpr tRadarElementColours kAtNight{ 0, 12, 16, 12,  10,  12,  12,  0,  30,  12,  4};
constexpr tRadarElementColours kOnTube { 0,  2, 10, 27,  10,  10,  10,  0,  27,  27,  2};
// clang-format on

constexpr tRadarPalette kPalettes[tRadarColourScheme::kCount] = {
    {"Full Color on Black", kFullColour, kOnBlack}, {"Full Color on Gray", kFullColour, kOnGray},
    {"Full Color on White", kFullColour, kOnWhite}, {"Green on Black", kGreens, kOnBlack},
    {"Yellow on Black", kYellows, kOnBlack},        {"Yellow on Blue", kYellows, kOnBlue},
    {"Night Viewing", kIvories, kAtNight},          {"Green CRT", kGreens, kOnTube},
};

}  // namespace

const tRadarPalette& RadarPalette(const tRadarColourScheme& scheme) {
  return kPalettes[scheme.index];
}

/** On a light one small echoes would drown, and it would dazzle. */
const tRadarElementColours& ShownElements(const tRadarColourScheme& scheme) {
  const tRadarElementColours& byDay = RadarPalette(scheme).elements;
  return tDisplay::IsNight() && byDay.ground != kBlack ? kOnBlack : byDay;
}
