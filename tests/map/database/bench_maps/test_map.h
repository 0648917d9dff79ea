#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <vector>

#include "core/geo/mercator.h"

/** Map files of any version, written by hand: for what `make_map` never writes. */

struct tBytes : std::string {
  tBytes& Number(std::int64_t v, int bytes) {
    for (int i = 0; i < bytes; ++i) push_back(static_cast<char>(v >> 8 * i));
    return *this;
  }
  tBytes& U8(auto... v) { return (Number(v, 1), ...); }
  tBytes& U16(auto... v) { return (Number(v, 2), ...); }
  tBytes& U32(auto... v) { return (Number(v, 4), ...); }
  tBytes& Packed(auto... v) { return (OnePacked(v), ...); }
  tBytes& Scale(auto... v) { return U32(std::int64_t(v * 256)...); }
  tBytes& Text(const std::string& text) { return U8(text.size()).Add(text); }
  tBytes& Add(const std::string& bytes) { return append(bytes), *this; }
  /** Of a record that is read for the first time. */
  tBytes& Head(std::uint32_t mask, std::uint32_t flags) { return U32(mask, flags); }
  tBytes& Step(int x, int y) {
    for (const int v : {x, y}) std::abs(v) < 128 ? U8(v) : U8(0x80).U16(v);
    return *this;
  }
  /** A count, a point and steps, from corners as {x, y}. */
  tBytes& Line(const std::vector<std::pair<int, int>>& corners) {
    Packed(corners.size()).U32(corners[0].first, corners[0].second);
    for (std::size_t i = 1; i < corners.size(); ++i) {
      Step(corners[i].first - corners[i - 1].first, corners[i].second - corners[i - 1].second);
    }
    return *this;
  }
  tBytes& Rect(const tMercatorRect& r) { return U32(r.x0, r.y0, r.x1, r.y1); }
  /** A count, offsets and the records. */
  tBytes& Table(const std::vector<tBytes>& records) {
    Packed(records.size());
    std::string pool;
    for (const tBytes& record : records) U32(pool.size()), pool += record;
    return Add(pool);
  }

 private:
  /** Good for signed numbers too. */
  tBytes& OnePacked(std::int64_t v) {
    return v >= 0 && v < 64 ? U8(v << 1 | 1) : v >= 0 && v < 8192 ? U16(v << 2 | 2) : U32(v * 8);
  }
};

struct tTestDefinition {
  std::string name;
  int type = 0;
  int layer = 0;
  tBytes pattern = {};
  std::string group = "Things";
  int uses = 3, show = 0, subLevels = 1;
  double largestScale = 50;
};

struct tTestRun {
  int feature;
  tBytes records;
};
using tTestBlock = std::vector<tTestRun>;

inline tBytes GridOf(const tMercatorRect& place, int columns,
                     const std::vector<tTestBlock>& blocks) {
  const int rows = static_cast<int>(blocks.size()) / columns;
  tBytes grid, pool;
  grid.U32(place.x0, place.y0, (place.x1 - place.x0) / columns, (place.y1 - place.y0) / rows);
  grid.U16(columns, rows).Packed(blocks.size());
  for (const tTestBlock& block : blocks) {
    tBytes headers, data;
    if (!block.empty()) headers.Packed(block.size());
    for (const tTestRun& run : block) {
      headers.Packed(run.feature, data.size(), run.records.size());
      data.Add(run.records);
    }
    grid.Packed(pool.size(), headers.size());
    pool.Add(headers).Add(data);
  }
  return grid.Add(pool);
}

struct tTestSection {
  tMercatorRect place;
  tBytes grid;
  int kind = 3, detail = 1, flags = 1;
  double largestScale = 50, closestGoodScale = 0;
  std::vector<std::pair<int, int>> outline = {};
};

struct tTestMap {
  int version = 10;
  std::string name = "Test", versionText = {};
  int priority = 1000;
  std::vector<tTestDefinition> definitions;
  /** Squares of 5 pixels in these colours. */
  std::vector<int> symbols;
  std::vector<tTestSection> sections;
  std::vector<std::string> strings, streets;
  /** City, county, state, country, postal code. */
  std::vector<std::vector<std::string>> places;
  /** One category of a definition whose points begin with their name: these records, sorted. */
  int listedFeature = -1;
  std::vector<tBytes> listed;
  std::vector<std::pair<int, std::string>> notices;
  tBytes tides;

  std::string Bytes() const;
};
