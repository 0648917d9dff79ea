// links: instruments
#include "fuzz/fuzz.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "instruments/gauges/dial_gauge.h"
#include "instruments/gauges/dial_xml.h"
#include "instruments/layoutfile/layout_xml.h"
#include "instruments/overlays/overlay_layout.h"
#include "instruments/overlays/overlay_painter.h"
#include "instruments/overlays/overlay_slots.h"

namespace {

const std::string kDial =
    "<dialinfo><dialtext>A &amp; B</dialtext><dialsize>90,80</dialsize><anglerange>230,130"
    "</anglerange><valuerange>-20,6000</valuerange><tickmarks>200,1000</tickmarks><needletype>3"
    "</needletype><showthresh><showthreshlower>1,1,1</showthreshlower></showthresh><threshmax>"
    "<threshmaxlower>1,5000,6000</threshmaxlower></threshmax></dialinfo>";

std::string Box(int style) {
  return "<overlay><devicedataident><dataident><datatype>36</datatype></dataident>"
         "</devicedataident><overlaysize>1</overlaysize><overlaystyle>" +
         std::to_string(style) +
         "</overlaystyle><overlayflags>28</overlayflags><position>15,7</position><size>50,40</size>"
         "<caption>Port</caption>" +
         kDial + "</overlay>";
}

tCanvas SmallCanvas() {
  tCanvas canvas;
  canvas.Attach(tGraphics::CreateSurface({120, 120}));
  return canvas;
}

}  // namespace

/** What a file gives has a slot, and can be placed and drawn. */
bool FuzzScreenLayout(std::span<const std::uint8_t> bytes) {
  tXmlReader reader;
  auto layout = reader.OpenMemory(bytes) ? ReadScreenLayout(reader) : std::nullopt;
  if (!layout) return true;
  tCanvas canvas = SmallCanvas();
  tOverlayPainter painter;
  for (tOverlaySet& set : layout->sets) {
    if (set.slot < 0 || set.slot >= kOverlaySlots) return false;
    for (tOverlay& box : set.overlays) {
      painter.Measure(box, true);
      box.Set(tOverlay::kVisible, true);
    }
    LayoutOverlays(set.overlays, {0, 0, 119, 119}, {0, 0, 119, 119});
    for (const tOverlay& box : set.overlays) painter.Draw(canvas, box);
  }
  return true;
}
FUZZ(FuzzScreenLayout,
     {"<?xml?><screensize>400,300</screensize><overlayarray><instance>19</instance>" + Box(0) +
      Box(1) + Box(2) + "</overlayarray>"})

bool FuzzDialDefinition(std::span<const std::uint8_t> bytes) {
  tDialInfo info;
  tDialMeasures measures;
  ReadDialDefinition(bytes, info, measures);
  tCanvas canvas = SmallCanvas();
  tDialGauge dial;
  dial.SetDialInfo(info, {100, 100});
  dial.Paint(canvas, {0, 0}, true);
  return true;
}
FUZZ(FuzzDialDefinition, {"<?xml?>" + kDial})
