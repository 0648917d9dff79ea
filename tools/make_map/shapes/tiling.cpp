#include "make_map/shapes/tiling.h"

#include "make_map/shapes/plane.h"

namespace mapmaker {
namespace {

/** Clockwise, which the renderer asks of a ring that lies round the whole screen, and with the pen
 *  lifted along the block's border. */
tPath AsStored(tPath ring, const tBox& border) {
  if (SignedArea(ring) > 0) std::ranges::reverse(ring);
  tPath stored{ring.front()};
  for (size_t i = 1; i < ring.size(); ++i) {
    const tPoint a = ring[i - 1], b = ring[i];
    if ((a.x == b.x && (a.x == border.x0 || a.x == border.x1)) ||
        (a.y == b.y && (a.y == border.y0 || a.y == border.y1))) {
      stored.push_back(a);
    }
    stored.push_back(b);
  }
  return stored;
}

}  // namespace

tTiling::tTiling(const tBox& metres, tPoint blockMetres, int unit)
    : metresPerUnit(unit),
      box{metres.x0 / unit, metres.y0 / unit, metres.x1 / unit, metres.y1 / unit},
      blockSize{blockMetres.x / unit, blockMetres.y / unit},
      columns((box.Width() + blockSize.x - 1) / blockSize.x),
      rows((box.Height() + blockSize.y - 1) / blockSize.y) {}

tPoint tTiling::CornerOf(int column, int row) const {
  return {std::min(box.x0 + column * blockSize.x, box.x1),
          std::min(box.y0 + row * blockSize.y, box.y1)};
}

void tTiling::AddPoint(int definition, tPointRecord point) {
  const tPoint at = point.at.front();
  if (!box.Contains(at)) return;
  const tPoint cell{std::min((at.x - box.x0) / blockSize.x, columns - 1),
                    std::min((at.y - box.y0) / blockSize.y, rows - 1)};
  blocks[cell].records[definition].push_back(std::move(point));
}

void tTiling::AddArea(int definition, tAreaRecord area) {
  tPaths rings = std::move(area.rings);
  Cut(std::move(rings), tFigure::Rings, [&](tBlock& block, const tBox& border, tPaths piece) {
    area.rings.clear();
    for (tPath& ring : piece) {
      if (SignedArea(ring) != 0) area.rings.push_back(AsStored(std::move(ring), border));
    }
    if (!area.rings.empty()) block.records[definition].push_back(area);
  });
}

void tTiling::AddLines(int definition, tPaths lines) {
  Cut(std::move(lines), tFigure::Lines, [&](tBlock& block, const tBox&, tPaths piece) {
    block.records[definition].push_back(tAreaRecord{.rings = std::move(piece)});
  });
}

void tTiling::AddRoad(int definition, const tRoadRecord& road) {
  Cut({road.path}, tFigure::Lines, [&](tBlock& block, const tBox&, tPaths piece) {
    for (tPath& path : piece) {
      tRoadRecord record = road;
      record.path = std::move(path);
      block.records[definition].push_back(std::move(record));
    }
  });
}

std::vector<tRoadRecord*> tTiling::Roads(int definition) {
  std::vector<tRoadRecord*> roads;
  for (auto& [cell, block] : blocks) {
    const auto found = block.records.find(definition);
    if (found == block.records.end()) continue;
    for (tRecord& record : found->second) roads.push_back(&std::get<tRoadRecord>(record));
  }
  return roads;
}

void tTiling::Cut(tPaths paths, tFigure figure, const tTakePiece& take) {
  CutAmong({0, 0, columns, rows}, Clipped(std::move(paths), figure, box), figure, take);
}

void tTiling::CutAmong(tBox cells, tPaths paths, tFigure figure, const tTakePiece& take) {
  if (paths.empty()) return;
  if (cells.Width() == 1 && cells.Height() == 1) {
    const tBox border = BoxOf({CornerOf(cells.x0, cells.y0), CornerOf(cells.x1, cells.y1)});
    take(blocks[{cells.x0, cells.y0}], border, std::move(paths));
    return;
  }
  // Columns first: then neighbours have their common edges cut at the same points.
  tBox below = cells, above = cells;
  const auto axis = cells.Width() > 1 ? &tPoint::x : &tPoint::y;
  if (axis == &tPoint::x) {
    below.x1 = above.x0 = (cells.x0 + cells.x1) / 2;
  } else {
    below.y1 = above.y0 = (cells.y0 + cells.y1) / 2;
  }
  tHalves halves = Split(std::move(paths), figure, {axis, CornerOf(above.x0, above.y0).*axis});
  CutAmong(below, std::move(halves.below), figure, take);
  CutAmong(above, std::move(halves.above), figure, take);
}

void tTiling::MoveInto(tMap& map, const tSection& model, tPoint mostBlocks) {
  const auto inMetres = [&](tPoint p) { return tPoint{p.x * metresPerUnit, p.y * metresPerUnit}; };
  std::map<tPoint, tSection> sections;  // by their first column and row
  for (int x = 0; !model.isOverlay && x < columns; x += mostBlocks.x) {
    for (int y = 0; y < rows; y += mostBlocks.y) blocks.try_emplace({x, y});
  }
  for (auto& [cell, block] : blocks) {
    const tPoint first{cell.x - cell.x % mostBlocks.x, cell.y - cell.y % mostBlocks.y};
    const auto [entry, isNew] = sections.emplace(first, model);
    tSection& section = entry->second;
    tGrid& grid = section.grid;
    if (isNew) {
      grid = {inMetres(CornerOf(first.x, first.y)), inMetres(blockSize),
              std::min(mostBlocks.x, columns - first.x), std::min(mostBlocks.y, rows - first.y)};
      grid.blocks.resize(size_t(grid.columns) * grid.rows);
      section.box =
          BoxOf({grid.origin, inMetres(CornerOf(first.x + grid.columns, first.y + grid.rows))});
      section.metresPerUnit = metresPerUnit;
    }
    grid.blocks[(cell.y - first.y) * grid.columns + cell.x - first.x] = std::move(block);
  }
  blocks.clear();
  for (auto& [first, section] : sections) map.sections.push_back(std::move(section));
}

}  // namespace mapmaker
