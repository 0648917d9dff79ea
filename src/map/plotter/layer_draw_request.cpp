#include "map/plotter/layer_draw_request.h"

tLayerDrawRequest::tLayerDrawRequest(const tLayerOrder& order)
    : tLayerOrder(order), layers(kMapLayers.Load(order.window)) {
  canvas.Attach(backBuffer);
  canvas.SetClipRect(tRect::At({}, canvas.GetSize()));
  canvas.SelectIconSet(0);
  canvas.SetLogicalColor(kSlotText, kColourMapText);
  canvas.SetLogicalColor(kSlotTextOutline, kColourMapTextOutline);
}

void tLayerDrawRequest::DrawSegment(const tMercatorPoint& from, const tMercatorPoint& to,
                                    int style) {
  if (const auto line = view.ProjectSegment(from, to)) {
    canvas.DrawLine(line->start, line->end, style);
  }
}

void tLayerDrawRequest::DrawSymbol(const tMercatorPoint& place, int icon) {
  if (const auto pixel = view.WorldToScreenIfNear(place)) canvas.DrawIcon(*pixel, icon, true);
}
