#pragma once

#include "make_chart/source/chart.h"
#include "make_chart/writer/bytes.h"

namespace chartmaker {

/** The shape of one feature of the file. */
struct tEdges {
  tBox box;
  std::vector<uint32_t> references;
};

/** With a point wherever an area may be cut. A point that only one of two neighbours had would leave
 *  a sliver between them. */
tPaths ReadyForCuts(const tPaths& paths);

/** These append the edges to the file. What is large comes back as several features. */
std::vector<tEdges> AppendLines(tBytes& file, const tPaths& lines);
/** Neither the cuts nor the `border` of the map are outlined. */
std::vector<tEdges> AppendArea(tBytes& file, const tPaths& rings, const tBox& border,
                               bool isOutlined);

}  // namespace chartmaker
