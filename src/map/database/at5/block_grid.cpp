#include "map/database/at5/block_grid.h"

#include "core/kernel_lock.h"

namespace {

std::int32_t Edge(std::int64_t origin, std::int64_t size, int number) {
  return static_cast<std::int32_t>(
      std::clamp<std::int64_t>(origin + size * number, -kMercatorPoleY, kMercatorPoleY));
}

}  // namespace

bool tAT5GridWalk::WalkGrid(std::int64_t position, const tMercatorRect* outermost, int depth) {
  if (depth >= kDeepest || !grids.insert(position).second) return true;
  in.SeekTo(position);
  for (const tCell& cell : ReadWantedCells()) {
    if (!pace.GoOn(cell.length)) return true;
    tAT5Block block{cell.place, outermost ? *outermost : cell.place, ReadRuns(cell)};
    for (const tAT5Run& run : block.runs) {
      if (run.definition->type != tAT5FeatureType::Grid) continue;
      if (!WalkGrid(run.position, &block.outermost, depth + 1)) return false;
    }
    if (!visit(block)) return false;
  }
  return true;
}

std::vector<tAT5GridWalk::tCell> tAT5GridWalk::ReadWantedCells() {
  const tMercatorPoint origin = in.Point(), size = in.Point();
  const int columns = in.Int16(), rows = in.Int16();
  if (in.Packed() <= 0 || size.x <= 0 || size.y <= 0 || columns <= 0 || rows <= 0) return {};
  if (!in.Checked(columns * rows, 2)) return {};

  std::vector<tCell> cells;
  for (int row = 0; row < rows; ++row) {
    KernelSafePoint();
    tMercatorRect place{Edge(origin.y, size.y, row), Edge(origin.x, size.x, 0),
                        Edge(origin.y, size.y, row + 1), Edge(origin.x, size.x, columns)};
    const bool isRowWanted = isWanted(place);
    for (int column = 0; column < columns; ++column) {
      const std::int32_t offset = in.Packed(), length = in.Packed();
      if (!isRowWanted || length <= 0 || std::ssize(cells) >= mostBlocksOfAGrid) continue;
      place.x0 = Edge(origin.x, size.x, column);
      place.x1 = Edge(origin.x, size.x, column + 1);
      if (isWanted(place)) cells.push_back({place, offset, length});
    }
  }
  if (!in.IsGood()) return {};
  for (tCell& cell : cells) cell.position += in.Position();
  return cells;
}

std::vector<tAT5Run> tAT5GridWalk::ReadRuns(const tCell& cell) {
  constexpr int kShortestHeader = 3, kMostRuns = 0x7FFF;
  in.SeekTo(cell.position);
  if (cell.length > in.BytesLeft()) return {};
  const std::int32_t end = in.Position() + cell.length;
  std::vector<tAT5Run> runs;
  runs.reserve(std::clamp(in.Packed(), 0, std::min(cell.length / kShortestHeader, kMostRuns)));
  for (int i = 0; i < kMostRuns && in.Position() < end && in.IsGood(); ++i) {
    const std::int32_t feature = in.Packed(), offset = in.Packed(), length = in.Packed();
    const tAT5FeatureDefinition* definition = library.FindDefinition(feature);
    if (!definition || offset < 0 || length < 0) continue;
    if (std::int64_t{end} + offset + length > in.Size()) continue;
    if (!pace.GoOn(length)) break;
    runs.push_back({feature, definition, end + offset, length});
  }
  return runs;
}
