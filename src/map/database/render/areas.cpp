#include "map/database/render/layer_painter.h"
#include "map/database/render/ring_clipper.h"

namespace {

void ForEachPart(const tViewRun& run, auto take) {
  tAT5AreaFeature area = *run.definition->Template<tAT5AreaFeature>();
  area.skipsName = true;
  run.ForEach(area, [&](std::int32_t) {
    for (const tAT5VertexBlock& part : area.Parts()) take(part);
    return true;
  });
}

}  // namespace

void tLayerPainter::DrawAreaRun(const tViewRun& run, const tBlockTransform& transform) {
  const tAT5FillStyle* style =
      run.definition->Template<tAT5AreaFeature>()->styles.ChooseBand(scale, subLevel);
  if (!style) return;
  if (!isSecondPass && style->IsFilled()) return DrawAreaFeatures(run, transform, *style);
  if (style->hasOutline && !pendingFill) DrawLineFeatures(run, transform, style->outline);
}

void tLayerPainter::DrawLineFeatures(const tViewRun& run, const tBlockTransform& transform,
                                     const tAT5LineStyleAttributes& style) {
  const tLinePen pen(style, view);
  if (pen.Width() == 0) return;
  pen.SetLineStyle(canvas, colours);
  ForEachPart(run, [&](const tAT5VertexBlock& line) {
    transform.Trace(line, style, [&](const tPathPiece& piece) {
      if (piece.isDrawn) pen.Draw(canvas, piece.from, piece.to);
    });
  });
}

void tLayerPainter::DrawAreaFeatures(const tViewRun& run, const tBlockTransform& transform,
                                     const tAT5FillStyle& style) {
  tFill fill{&run.library, colours(style.colour), std::nullopt};
  if (style.pattern != style.kNoSymbol) {
    fill.patternIcon = run.library.MapSymbolIndex(style.pattern, run.feature);
  }
  if (fill != pendingFill) {
    if (pendingFill) FillPendingAreas();
    canvas.BeginPolygon();
    pendingFill = fill;
  }
  ForEachPart(run, [&](const tAT5VertexBlock& ring) {
    std::optional<tRingClipper> clipper;
    transform.Trace(ring, style.outline, [&](const tPathPiece& piece) {
      if (!clipper) clipper.emplace(canvas, view, piece.from, fill.patternIcon.has_value());
      clipper->Add(piece.to);
    });
    if (clipper) clipper->Close();
  });
}

void tLayerPainter::FillPendingAreas() {
  const tFill fill = *std::exchange(pendingFill, std::nullopt);
  if (fill.patternIcon) {
    canvas.SelectIconSet(kAtlasIconSet);
    canvas.SetPatternBitmap(*fill.patternIcon);
  } else if (fill.colour == kMapWater) {
    canvas.SetLogicalColor(kSlotFill, kColourMapFill16);
  } else {
    canvas.SetColor(kSlotFill, fill.colour);
  }
  canvas.FillPolygon();
}
