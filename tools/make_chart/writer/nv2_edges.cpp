#include "make_chart/writer/nv2_edges.h"

#include <ranges>

#include "make_chart/shapes/areas.h"
#include "make_map/shapes/plane.h"

namespace chartmaker {
namespace {

constexpr uint32_t kGoesOn = 1u << 31;
constexpr uint32_t kNotOutlined = 1u << 30;

// Far fewer than the unit could take: a close view then reads little that is out of sight.
constexpr size_t kMostPointsOfArea = 2000;
constexpr size_t kMostPointsOfLine = 250;
constexpr int kUnitsBetweenCuts = 256;

void AddStep(tBytes& file, tPoint from, tPoint to) {
  constexpr int kFollows = 8, kPoint = 0x88, kBothFollow = 0x89;
  const int du = to.x - from.x, dv = to.y - from.y;
  const bool isShortU = std::abs(du) <= 7, isShortV = std::abs(dv) <= 7;
  if (du == 0 && dv == 0) return;
  if (std::abs(du) > INT8_MAX || std::abs(dv) > INT8_MAX) {
    file.U8(kPoint).U16(to.x).U16(to.y);
  } else if (isShortU && isShortV) {
    file.U8((du & 15) << 4 | (dv & 15));
  } else if (isShortU) {
    file.U8((du & 15) << 4 | kFollows).U8(dv);
  } else if (isShortV && dv != -7) {  // whose nibble would spell kBothFollow
    file.U8(kFollows << 4 | (dv & 15)).U8(du);
  } else {
    file.U8(kBothFollow).U8(du).U8(dv);
  }
}

uint32_t AppendEdge(tBytes& file, std::span<const tPoint> points) {
  const size_t position = file.Size();
  file.U16(points[0].x).U16(points[0].y);
  for (size_t i = 1; i < points.size(); ++i) AddStep(file, points[i - 1], points[i]);
  file.U8(0);
  return static_cast<uint32_t>(position);
}

bool RunsAlong(const tBox& box, tPoint a, tPoint b) {
  return (a.x == b.x && (a.x == box.x0 || a.x == box.x1)) ||
         (a.y == b.y && (a.y == box.y0 || a.y == box.y1));
}

tEdges AppendRings(tBytes& file, const tPaths& rings, const tBox& border, bool isOutlined) {
  tEdges edges{BoxOf(rings), {}};
  for (const std::span<const tPoint> ring : rings) {
    const auto isHidden = [&](size_t i) {
      return !isOutlined || RunsAlong(border, ring[i], ring[i + 1]);
    };
    for (size_t first = 0, last = 0; first + 1 < ring.size(); first = last) {
      while (last + 1 < ring.size() && isHidden(last) == isHidden(first)) ++last;
      edges.references.push_back(AppendEdge(file, ring.subspan(first, last - first + 1)) |
                                 (first ? kGoesOn : 0) | (isHidden(first) ? kNotOutlined : 0));
    }
  }
  return edges;
}

size_t PointCount(const tPaths& rings) {
  size_t count = 0;
  for (const tPath& ring : rings) count += ring.size();
  return count;
}

int CutBetween(int low, int high) {
  const int middle = (low + high) / 2;
  const int usual = (middle + kUnitsBetweenCuts / 2) / kUnitsBetweenCuts * kUnitsBetweenCuts;
  return low < usual && usual < high ? usual : middle;
}

/** The same points whichever way the step goes. */
tPath CutsOfStep(tPoint from, tPoint to) {
  const auto [a, b] = std::minmax(from, to);
  std::map<double, tPoint> cuts;
  for (const auto axis : {&tPoint::x, &tPoint::y}) {
    const auto [low, high] = std::minmax(a.*axis, b.*axis);
    for (int at = low - low % kUnitsBetweenCuts; (at += kUnitsBetweenCuts) < high;) {
      const double share = double(at - a.*axis) / (b.*axis - a.*axis);
      cuts[a == from ? share : -share] = mapmaker::Between(a, b, share);
    }
  }
  tPath points;
  for (const auto& [order, point] : cuts) points.push_back(point);
  return points;
}

/** A shore that touches a cut gives a point to one side only, and a turned picture would show a
 *  crack from there on. */
void ShareThePoints(std::span<tPaths> sides, const tBox& cut) {
  std::set<tPoint> onCut;
  for (const tPath& ring : sides | std::views::join) {
    std::ranges::copy_if(ring, std::inserter(onCut, onCut.end()),
                         [&](tPoint point) { return cut.Contains(point); });
  }
  for (tPath& ring : sides | std::views::join) {
    tPath points{ring.at(0)};
    for (const tPoint to : ring | std::views::drop(1)) {
      const tPoint from = points.back();
      if (from != to && cut.Contains(from) && cut.Contains(to)) {
        tPath between(onCut.upper_bound(std::min(from, to)), onCut.find(std::max(from, to)));
        if (to < from) std::ranges::reverse(between);
        points.insert(points.end(), between.begin(), between.end());
      }
      points.push_back(to);
    }
    ring = std::move(points);
  }
}

}  // namespace

tPaths ReadyForCuts(const tPaths& paths) {
  tPaths ready;
  for (const tPath& path : paths) {
    tPath& points = ready.emplace_back(1, path.at(0));
    for (size_t i = 1; i < path.size(); ++i) {
      for (const tPoint cut : CutsOfStep(path[i - 1], path[i])) points.push_back(cut);
      points.push_back(path[i]);
    }
  }
  return ready;
}

std::vector<tEdges> AppendLines(tBytes& file, const tPaths& lines) {
  std::vector<tEdges> features;
  for (const std::span<const tPoint> line : lines) {
    for (size_t first = 0; first + 1 < line.size(); first += kMostPointsOfLine - 1) {
      const auto piece = line.subspan(first, std::min(kMostPointsOfLine, line.size() - first));
      features.push_back({BoxOf({{piece.begin(), piece.end()}}), {AppendEdge(file, piece)}});
    }
  }
  return features;
}

std::vector<tEdges> AppendArea(tBytes& file, const tPaths& rings, const tBox& border,
                               bool isOutlined) {
  std::vector<tEdges> features;
  for (const tPaths& area : Areas(rings)) {
    if (PointCount(area) <= kMostPointsOfArea) {
      features.push_back(AppendRings(file, area, border, isOutlined));
      continue;
    }
    const tBox box = BoxOf(area);
    tBox halves[] = {border, border};
    tBox cut = border;
    if (box.Width() > box.Height()) {
      halves[0].x1 = halves[1].x0 = cut.x0 = cut.x1 = CutBetween(box.x0, box.x1);
    } else {
      halves[0].y1 = halves[1].y0 = cut.y0 = cut.y1 = CutBetween(box.y0, box.y1);
    }
    // The cut is a new edge, and one side of it may be cut again.
    tPaths sides[] = {ReadyForCuts(Inside(area, halves[0])), ReadyForCuts(Inside(area, halves[1]))};
    ShareThePoints(sides, cut);
    for (const int side : {0, 1}) {
      const auto pieces = AppendArea(file, sides[side], halves[side], isOutlined);
      features.insert(features.end(), pieces.begin(), pieces.end());
    }
  }
  return features;
}

}  // namespace chartmaker
