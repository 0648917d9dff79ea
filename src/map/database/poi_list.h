#pragma once

#include <array>
#include <memory>
#include <span>
#include <vector>

#include "core/geo/mercator.h"
#include "core/heap.h"
#include "core/text/string.h"
#include "graphics/skin_image.h"

/** What the points of one file share. */
struct tPoiSource {
  tString path;
  /** From the ".bmp" file of the same name; drawn in place of the symbol. */
  tSkinImage picture;
};

struct tPoiPoint {
  static constexpr std::int32_t kNoElevation = -10000;

  tMercatorPoint position;
  std::int32_t elevationFeet = kNoElevation;
  /** Of userdata/user_symbols.h. */
  int symbol = 20000;
};

struct tPoiRecord : tPoiPoint {
  tString name, roadName;
};

/** Some points of one file, packed with their texts. */
class tPoiBlock : public tOnDeviceHeap {
 public:
  explicit tPoiBlock(std::shared_ptr<const tPoiSource> source) : source(std::move(source)) {}

  /** False when it is full. */
  [[nodiscard]] bool Add(const tPoiRecord& record);
  std::span<const tPoiPoint> Points() const { return {points.data(), count}; }
  /** With its texts, which takes longer. */
  tPoiRecord Record(std::size_t index) const;

  const std::shared_ptr<const tPoiSource> source;

 private:
  static constexpr std::size_t kMostPoints = 256, kTextBytes = 32 * kMostPoints;

  tString Text(std::size_t index) const;

  std::size_t count = 0;
  std::array<tPoiPoint, kMostPoints> points;
  /** Where each text begins and the one before it ends: a name, its road, the next name... */
  std::array<std::uint16_t, 2 * kMostPoints + 1> starts{};
  std::array<char, kTextBytes> texts;
};

/** Points from the user's lists, on the device heap. They leave most of it to the maps and pages, so
 *  there is room for some 200,000. */
class tPoiList {
 public:
  static constexpr std::size_t kMostBytes = kDeviceHeapSize / 4;

  /** False when there is no room. */
  [[nodiscard]] bool Add(const tPoiRecord& record, const std::shared_ptr<const tPoiSource>& source);
  void Clear() { blocks.clear(); }
  /** In the order of their adding. */
  std::span<const std::unique_ptr<tPoiBlock>> Blocks() const { return blocks; }

 private:
  std::vector<std::unique_ptr<tPoiBlock>> blocks;
};
