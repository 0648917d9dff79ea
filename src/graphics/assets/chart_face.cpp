#include "graphics/assets/chart_face.h"

#include "core/embed.h"

// The faces, then the glyphs of each; a face's end is where the next begins.
EMBED_FILE(chartFaceData, ASSET_DATA);

static const tChartFace* Faces() { return reinterpret_cast<const tChartFace*>(chartFaceData); }

const tChartFace& tChartFace::Of(int slot) { return Faces()[slot]; }

std::span<const uint8_t> tChartFace::Glyphs() const {
  // One face more stands at the end and tells where the data ends.
  return {chartFaceData + firstByte, this[1].firstByte - firstByte};
}
