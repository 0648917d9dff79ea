#pragma once

#include <array>

#include "graphics/pixel.h"
#include "radar/radar_settings.h"

/** Palette indexes of what is drawn about the echoes. */
struct tRadarElementColours {
  std::uint8_t ground;
  std::uint8_t ticks;
  std::uint8_t headingLine;
  std::uint8_t rings;
  std::uint8_t markers;  // bearing lines and range markers
  std::uint8_t guardZones;
  std::uint8_t ink;  // texts, frames and index lines; the ground of what is selected
  std::uint8_t selectedText;
  std::uint8_t transmitOffZone;
  std::uint8_t rim;
  std::uint8_t levelBar;
};

struct tRadarPalette {
  const char* name;
  std::array<tRgb, 3> echoes;  // the strongest first
  tRadarElementColours elements;
};

/** The scheme is one that has been mended. */
const tRadarPalette& RadarPalette(const tRadarColourScheme& scheme);
/** As they are drawn now: at night every scheme has a black ground. */
const tRadarElementColours& ShownElements(const tRadarColourScheme& scheme);
