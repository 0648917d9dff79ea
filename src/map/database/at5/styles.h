#pragma once

#include <vector>

#include "core/geo/screen_point.h"
#include "map/database/at5/record.h"

/** How features look. Colours are palette indexes. */

struct tAT5LineStyleAttributes : tAT5Record {
  enum tScaling : std::uint8_t { kPixels, kMetres, kMetresInset, kMetresNarrowed };
  enum tType : std::uint8_t { kDotted = 2, kWidePatterned, kTicked, kDoubled };

  std::uint8_t scaling = kPixels;
  std::uint16_t width = 0, minimumWidth = 0, inset = 0;
  std::uint8_t colour = 0, gapColour = 255;
  bool isPatterned = false;
  std::uint32_t pattern = 0;
  std::uint8_t patternLength = 0;
  std::uint8_t type = 0;
  /** Pixels for a step of figures that keep their size, with 65536 as one. */
  std::int32_t localScale = 0;
  bool hasLocalScale = false;

  void Read(tAT5Reader& in, std::uint32_t flags);
};

struct tAT5FillStyle : tAT5Record {
  static constexpr std::uint8_t kNoFill = 255;

  std::uint8_t colour = kNoFill;
  std::int32_t pattern = kNoSymbol;
  bool hasOutline = false;
  tAT5LineStyleAttributes outline;

  bool IsFilled() const { return colour != kNoFill || pattern != kNoSymbol; }
  void Read(tAT5Reader& in, std::uint32_t flags);
};

struct tAT5PointStyleAttributes : tAT5Record {
  enum tField : std::uint32_t {
    kSymbolOffset = 0x40,
    kLabelOffset = 0x80,
    kScaledSymbolOffset = 0x400,
    kScaledLabelOffset = 0x800,
    kBox = 0x2000,
  };

  /** The fields that the file gave. */
  std::uint32_t given = 0;
  std::uint8_t minimumPriority = 0;
  std::int32_t symbol = kNoSymbol;
  /** Where the label lies about its point; 0 for no label. */
  std::uint8_t placement = 0;
  std::uint16_t textSize = 0;
  std::uint8_t textColour = 0, outlineColour = 0;
  std::uint8_t boxColour = 255, boxTextColour = 255;
  tScreenPoint symbolOffset, labelOffset;
  /** In metres. */
  tMercatorPoint scaledSymbolOffset, scaledLabelOffset;
  /** The label's offset turns with the angle that it had before it was set upright. */
  bool foldsLast = false;

  void Read(tAT5Reader& in, std::uint32_t flags);
};

constexpr int kAnySubLevel = 255;

/** A look for a band of scales, in one sub-level of the layer: so all casings of roads are drawn
 *  before their fills. */
template <class tLook>
struct tAT5Style : tAT5Record {
  float upperScale = 0, lowerScale = 0;
  std::uint8_t subLevel = 0;
  tLook look;

  void Read(tAT5Reader& in, std::uint32_t flags) {
    if (flags & 0x1) upperScale = in.Fixed24_8();
    if (flags & 0x2) lowerScale = in.Fixed24_8();
    if (flags & 0x4) subLevel = in.Byte();
    if (flags & 0x8) ReadObject(in, look);
  }
};

/** From the largest scale down, and within a band by rising sub-level. */
template <class tLook>
struct tAT5Styles : std::vector<tAT5Style<tLook>> {
  void Read(tAT5Reader& in) {
    constexpr int kMaskAndFlags = 8, kMost = 0x7FFF;
    this->assign(std::min(in.Count(kMaskAndFlags), kMost), {});
    for (auto& style : *this) ReadObject(in, style);
  }

  /** Null when nothing is drawn at this scale. */
  const tLook* ChooseBand(float scale, int subLevel) const {
    if (this->empty()) return nullptr;
    float limit = this->front().upperScale;
    for (auto style = this->begin(); style != this->end(); ++style) {
      const bool isDue = subLevel == kAnySubLevel || style->subLevel == kAnySubLevel ||
                         style->subLevel == subLevel;
      if (isDue && style->lowerScale < scale && scale <= limit) return &style->look;
      const auto next = style + 1;
      if (next != this->end() && next->subLevel <= style->subLevel) limit = style->lowerScale;
    }
    return nullptr;
  }

  /** How it looks from closest by. Null without styles. */
  const tLook* Closest() const {
    const auto closest = std::ranges::min_element(*this, {}, &tAT5Style<tLook>::upperScale);
    return closest == this->end() ? nullptr : &closest->look;
  }
};
