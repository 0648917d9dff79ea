#include "make_map/shapes/regions.h"

#include <clipper.hpp>

namespace mapmaker {
namespace {

namespace lib = ClipperLib;

/** Neighbours meet without a gap on the screen only if they have the same points between them. */
constexpr int kEveryPoint = lib::ioPreserveCollinear;

lib::Paths ToLibrary(const tPaths& paths) {
  lib::Paths out;
  for (const tPath& path : paths) {
    out.emplace_back();
    for (tPoint p : path) out.back().emplace_back(p.x, p.y);
  }
  return out;
}

tPath Line(const lib::Path& path) {
  tPath out;
  for (lib::IntPoint p : path) out.push_back({int32_t(p.X), int32_t(p.Y)});
  return out;
}

tPath Ring(const lib::Path& path) {
  tPath ring = Line(path);
  ring.push_back(ring.at(0));
  return ring;
}

tPaths Rings(const lib::Paths& paths) {
  tPaths rings;
  for (const lib::Path& path : paths) rings.push_back(Ring(path));
  return rings;
}

/** Outsides come back turning one way and holes the other. */
lib::Paths Combined(lib::ClipType how, const tPaths& a, const tPaths& b) {
  lib::Clipper clipper(kEveryPoint);
  clipper.AddPaths(ToLibrary(a), lib::ptSubject, true);
  clipper.AddPaths(ToLibrary(b), lib::ptClip, true);
  lib::Paths result;
  clipper.Execute(how, result);
  return result;
}

}  // namespace

tPaths United(const tPaths& a, const tPaths& b) { return Rings(Combined(lib::ctUnion, a, b)); }
tPaths Without(const tPaths& a, const tPaths& b) {
  return Rings(Combined(lib::ctDifference, a, b));
}

tPaths United(const std::vector<tPaths>& regions) {
  lib::Clipper clipper(kEveryPoint);
  for (const tPaths& region : regions) {
    clipper.AddPaths(Combined(lib::ctUnion, region, {}), lib::ptSubject, true);
  }
  lib::Paths result;
  clipper.Execute(lib::ctUnion, result, lib::pftNonZero);
  return Rings(result);
}

tPaths Shared(const tPaths& a, const tPaths& b) {
  return Rings(Combined(lib::ctIntersection, a, b));
}
tPaths Inside(const tPaths& region, const tBox& box) { return Shared(region, {box.Ring()}); }

tPaths Widened(const tPaths& region, double by) {
  lib::ClipperOffset offset;
  offset.ArcTolerance = 0.5;
  offset.AddPaths(Combined(lib::ctUnion, region, {}), lib::jtRound, lib::etClosedPolygon);
  lib::Paths result;
  offset.Execute(result, by);
  // Without this, each widening would multiply the points of the last.
  lib::CleanPolygons(result, 0.7);
  std::erase_if(result, [](const lib::Path& ring) { return ring.empty(); });
  return Rings(result);
}

tPaths LinesOutside(const tPaths& lines, const tPaths& region) {
  lib::Clipper clipper(kEveryPoint);
  clipper.AddPaths(ToLibrary(lines), lib::ptSubject, false);
  clipper.AddPaths(ToLibrary(region), lib::ptClip, true);
  // The library loses a level line when nothing lies south of it.
  tBox box;
  for (const tPath& line : lines) box.Add(line);
  if (!box.IsEmpty())
    clipper.AddPaths(ToLibrary({tBox{box.x0, box.y0 - 2, box.x0 + 1, box.y0 - 1}.Ring()}),
                     lib::ptClip, true);
  lib::PolyTree tree;
  clipper.Execute(lib::ctDifference, tree);
  tPaths outside;
  for (const lib::PolyNode* node : tree.Childs) outside.push_back(Line(node->Contour));
  return outside;
}

std::vector<tPaths> Areas(const tPaths& region) {
  lib::Clipper clipper(kEveryPoint);
  clipper.AddPaths(ToLibrary(region), lib::ptSubject, true);
  lib::PolyTree tree;
  clipper.Execute(lib::ctUnion, tree);
  std::vector<tPaths> areas;
  for (const lib::PolyNode* node = tree.GetFirst(); node; node = node->GetNext()) {
    if (node->IsHole()) continue;
    areas.push_back({Ring(node->Contour)});
    for (const lib::PolyNode* hole : node->Childs) areas.back().push_back(Ring(hole->Contour));
  }
  return areas;
}

}  // namespace mapmaker
