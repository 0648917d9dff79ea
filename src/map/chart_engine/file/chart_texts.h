#pragma once

#include <optional>
#include <string>
#include <vector>

#include "map/chart_engine/file/chart_bytes.h"

namespace chart {

/** The names and notes of an nv2 file, by their codes. */
class tChartTexts {
 public:
  /** Codes below this are no texts of the chart. */
  static constexpr uint16_t kFirstCode = 9;

  /** A chart without a table of languages has the built-in texts only. */
  explicit tChartTexts(tChartBytes& bytes) : bytes(&bytes) {}
  /** Reads the table of languages and indexes one of them; false when it is not there. What that one
   *  lacks comes from the first. */
  bool Open(size_t language = 0);

  /** ISO 8859-1, with a question mark for any other letter. */
  std::optional<std::string> Find(uint16_t code, size_t longest = 1023) const;

 private:
  static constexpr size_t kMostLanguages = 10;
  static constexpr size_t kMostRanges = 1500;

  struct tLanguage {
    bool wide;
    uint32_t position;
  };
  struct tRange {
    uint16_t first, last;
    uint32_t start, end;
  };
  /** Goes on to behind the next range of a language. */
  std::optional<tRange> NextRange(tCursor& in) const;
  std::optional<tRange> Scan(uint32_t position, uint16_t code) const;
  std::optional<std::string> Read(const std::optional<tRange>& range, const tLanguage& language,
                                  uint16_t code, size_t longest) const;

  tChartBytes* bytes;
  std::vector<tLanguage> languages;
  size_t shown = 0;
  std::vector<tRange> ranges;
};

}  // namespace chart
