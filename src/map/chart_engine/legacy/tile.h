#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/pace.h"
#include "map/chart_engine/file/chart_bytes.h"
#include "map/chart_engine/view/lens.h"

namespace chart {

struct tTileLabel {
  std::string text;
  tPoint at;      // pixels
  tPoint offset;  // from there to the text
  bool hasDot = false;
  bool large = false;
};

/** What a lens sees of a map of a legacy file, in pixels. A section that is not there is empty. */
class tTile {
 public:
  enum tSection : uint8_t {
    kCoast = 1,
    kTexts = 2,
    kAids = 3,
    kSeeds = 4,
    kFirstContours = 17,
    kSecondContours = 18,
    kDashedContours = 19,
  };

  tTile(tChartBytes& bytes, const tLens& lens, tPace& pace)
      : bytes(bytes), lens(lens), pace(pace) {}

  /** False when the section could not be read to its end. */
  bool ForEachLine(uint8_t section, const std::function<void(std::span<const tPoint>)>& visit);
  /** Places on land. */
  std::vector<tPoint> Seeds();
  /** Those of the view's level. */
  std::vector<tTileLabel> Labels(uint8_t section);

 private:
  std::optional<tCursor> Find(uint8_t section);
  /** Calls `read(in, end)` for each block of a section, and says whether all could be read. */
  bool ForEachBlock(tCursor in, auto read);

  tChartBytes& bytes;
  const tLens& lens;
  tPace& pace;
};

}  // namespace chart
