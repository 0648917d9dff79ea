#include "map/chart_engine/drawing/point_painter.h"

#include "map/chart_engine/drawing/styles.h"
#include "map/chart_engine/surface/lettering.h"
#include "map/chart_engine/symbols/aid.h"
#include "map/chart_engine/symbols/drawings.h"
#include "map/chart_engine/symbols/point_symbol.h"

namespace chart {
namespace {

/** How far from its place a sounding or a symbol can leave a mark. */
constexpr int kSymbolReach = 34;

}  // namespace

tPointPainter::tPointPainter(const tPainting& painting)
    : painting(painting),
      style{painting.options.international, painting.lens.View().IsNear(), painting.options.night,
            painting.lens.Viewport().rotation},
      ink(painting.options.night ? kWhite : kBlack),
      attributes(painting.file.Bytes()) {}

void tPointPainter::Paint(const tLayer& layer) {
  const auto& [file, lens, options, surface, pace, names, above] = painting;
  const tGroup group = layer.Group();
  const bool reachesFar = group == tGroup::Aids || group == tGroup::Annotations;
  tFeatureWalk walk(file.Bytes(), layer, lens, reachesFar ? kWidestReach : kSymbolReach, pace);
  while (const tFeature* feature = walk.Next()) {
    if (!IsShown(feature->objectClass, options)) continue;
    const tPoint at = lens.FromMetres(feature->place);
    attributes.Use(layer, *feature);
    if (names) NoteName(at);
    if (group == tGroup::Soundings) {
      if (!feature->depth) continue;
      const tSounding sounding = SplitSounding(*feature->depth, layer.unit, options.depthUnit);
      if (!painting.IsCut(at, sounding)) DrawSounding(surface, at, sounding, ink);
    } else if (group == tGroup::Annotations) {
      PaintAnnotation(layer, *feature, at);
    } else if (group == tGroup::Aids) {
      PaintAid(*feature, at);
    } else {
      const tPointLook look =
          LookOfPoint(layer, feature->objectClass, attributes, file.Texts(), style);
      if (look.symbol) DrawSymbol(surface, at, *look.symbol);
      if (!painting.IsCut(at, look.label.size(), kSmallFace))
        DrawText(surface, at, look.label, {kSmallFace, ink});
    }
  }
  FinishAids();
}

void tPointPainter::PaintAnnotation(const tLayer& layer, const tFeature& feature, tPoint at) {
  const auto& [file, lens, options, surface, pace, names, above] = painting;
  const tPointLook look = LookOfPoint(layer, feature.objectClass, attributes, file.Texts(), style);
  if (look.symbol) DrawSymbol(surface, at, *look.symbol);
  if (!options.texts) return;

  const std::vector<tPlacement> placements = attributes.Placements();
  const auto index = static_cast<size_t>(feature.highestLevel - lens.View().Level());
  if (index >= placements.size() || placements[index].hidden) return;
  const tPlacement& placement = placements[index];
  tTextStyle text{placement.size == 1 ? kLargeFace : kSmallFace, ink};
  if (look.symbol && look.symbol != kGeneralPlace)
    text.ink = look.symbol == kGeneralMotorway && options.night ? kBlack : kWhite;
  else
    text.edge = options.night ? kBlack : kWhite;
  // However the chart is turned, the text is level and beside its symbol.
  const size_t letters = look.label.size();
  const tPoint start = AlignText(at + placement.offset, letters, text.face, placement.alignment);
  if (!painting.IsCut(start, letters, text.face)) DrawText(surface, start, look.label, text);
}

void tPointPainter::PaintAid(const tFeature& feature, tPoint at) {
  constexpr size_t kMostSectors = 30;
  if (aids && aids->at != at) FinishAids();
  if (!aids) aids = tAids{at};
  const tAid aid = tAid::Of(feature.objectClass, attributes);
  if (aid.objectClass == tClass::Light) {
    DrawSymbol(
        painting.surface, at,
        LightSymbol(aid, attributes.Choice(tAttribute::LightKind), aids->carryLights, style));
    const auto sector = tLightSector::Of(attributes);
    if (sector && aids->sectors.size() < kMostSectors) aids->sectors.push_back(*sector);
  } else {
    if (const auto symbol = AidSymbol(aid, style)) DrawSymbol(painting.surface, at, *symbol);
    aids->carryLights |= CarriesLights(aid, style);
  }
  if (!feature.moreHere) FinishAids();
}

void tPointPainter::FinishAids() {
  if (aids)
    DrawLightSectors(painting.surface, aids->at, aids->sectors, painting.lens.Viewport().rotation);
  aids.reset();
}

void tPointPainter::NoteName(tPoint at) {
  constexpr size_t kMostNames = 500, kLongest = 20;
  const auto code = attributes.Number(tAttribute::Abbreviation);
  if (!code || *code < tChartTexts::kFirstCode || painting.names->size() >= kMostNames) return;
  if (auto name = painting.file.Texts().Find(static_cast<uint16_t>(*code), kLongest))
    painting.names->push_back({at, std::move(*name)});
}

}  // namespace chart
