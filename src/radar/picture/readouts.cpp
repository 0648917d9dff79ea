#include "radar/picture/readouts.h"

#include <cmath>
#include <numeric>

#include "core/text/number_text.h"
#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "radar/picture/radar_colours.h"
#include "radar/picture/radar_plan.h"

namespace {

constexpr int kStateFont = 21, kCountdownFont = 26;
constexpr int kWidestBar = 130, kNarrowestBar = 76;  // on a split page they leave the circle room

tString TrailText(int seconds) {
  if (seconds == 0) return "TRAIL  OFF";
  if (seconds < 0) return "TRAIL CONT";
  return tString("TRAIL ") +
         (seconds <= 60 ? IntText(seconds) + "s" : IntText(seconds / 60) + "min");
}

struct tCornerText {
  tString text;
  tRect place;
};

std::vector<tCornerText> TopLeftTexts(const tRect& box, const tRadarSight& radar) {
  constexpr const char* kOrientations[] = {"HU", "NU", "CU"};
  std::vector<tCornerText> texts;
  const auto add = [&](int row, const tString& text) {
    const tSize size = tGraphics::GetTextExtent(kRadarFont, text);
    texts.push_back({text, tRect::At({box.left + 2, box.top + row * size.height}, size)});
  };
  const float range = radar.range.nauticalMiles;
  add(0, tString("Range: ") + FormatRange(range) + "nm");
  add(1, tString("Rings: ") + FormatRange(range / 4) + "nm");
  add(3, kOrientations[radar.installation.orientation]);
  add(4, TrailText(radar.installation.trailSeconds));
  int row = 5;
  if (!radar.range.IsCentred()) add(row++, "OFF CENTER");
  // The picture of a recording tells nothing of the antenna over the user's head.
  const tRadarState state = radar.scanner.state;
  if (radar.isPlaying && state == tRadarState::Transmitting) add(row, RadarStateText(state));
  return texts;
}

class tReadouts {
 public:
  tReadouts(tCanvas& canvas, const tRect& box, const tRadarSight& radar)
      : canvas(canvas), box(box), radar(radar), colours(ShownElements(radar.colours)) {
    canvas.SetColor(kSlotText, colours.ink);
  }

  void State() {
    const tScannerStatus& scanner = radar.scanner;
    if (radar.isPlaying) return;
    if (scanner.state == tRadarState::Transmitting && !scanner.isBlind) return;
    const int x = (box.left + box.right) / 2;
    int y = (box.top + box.bottom) / 2;
    if (scanner.state == tRadarState::WarmingUp) {
      canvas.SelectFont(kCountdownFont);
      canvas.DrawText(x, y, IntText(scanner.warmUpSeconds), kTextOnPoint | kTextOutlined);
      y -= tGraphics::GetFontMetrics(kCountdownFont).height / 2 +
           tGraphics::GetFontMetrics(kStateFont).height;
    }
    canvas.SelectFont(kStateFont);
    canvas.DrawText(x, y, scanner.isBlind ? kNoRadarText : RadarStateText(scanner.state),
                    kTextOnPoint | kTextOutlined);
  }

  void TopLeft() {
    for (const auto& [text, place] : TopLeftTexts(box, radar))
      canvas.DrawText(place.left, place.top, text);
  }

  void TopRight() {
    LevelBar(0, "GAIN", kGain);
    LevelBar(1, "STC", kSeaClutter);
    LevelBar(2, "FTC", kRainClutter);
    const int rejection = radar.levels.of[kInterference];
    Right(3, rejection == 0 ? tString("IR  OFF") : tString("IR    ") + IntText(rejection));
    Right(4, radar.installation.echoExpansion ? "EXP  ON" : "EXP OFF");
  }

  void Markers() {
    for (int i = 0; i < kRadarMarkers; ++i) {
      const tString number = IntText(i + 1) + ": ";
      if (const tRadarMarker& line = radar.ebls.markers[i]; line.isShown) {
        Marker(i, false,
               tString("EBL") + number + FormatDoubleString(line.value, 4, 1, '0') + "°R");
      }
      if (const tRadarMarker& ring = radar.vrms.markers[i]; ring.isShown) {
        Marker(i, true, tString("VRM") + number + FormatDoubleString(ring.value, 5, 3) + "nm");
      }
    }
  }

 private:
  int Top(int row) const { return box.top + row * cell.height; }
  void Right(int row, const tString& text) {
    canvas.DrawText(box.right - 1, Top(row) + 2, text, kTextRight);
  }

  void LevelBar(int row, const char* name, tRadarLevel level) {
    const int percent = radar.scanner.model.Percent(level, radar.levels.of[level]);
    const int left = box.right - std::clamp(box.Width() / 5, kNarrowestBar, kWidestBar);
    const tRect label{left, Top(row), left + cell.width + 4, Top(row + 1)};
    const tRect bar{label.right, label.top, box.right, label.bottom};
    canvas.SetColor(kSlotFill, colours.ground);
    canvas.DrawBox(left, bar.top, bar.right, bar.bottom);
    canvas.SetColor(kSlotFill, colours.levelBar);
    if (const int filled = bar.Width() * percent / 100; filled > 0) {
      canvas.DrawBox(bar.left, bar.top, bar.left + filled - 1, bar.bottom);
    }
    canvas.SetColor(kSlotLine, colours.ink);
    Cell(label, name);
    Cell(bar, IntText(percent) + "%");
  }

  void Cell(const tRect& place, const tString& text) {
    canvas.DrawBox(place, kBoxFrame);
    canvas.DrawText((place.left + place.right + 1) / 2, (place.top + place.bottom + 1) / 2, text,
                    kTextOnPoint);
  }

  void Marker(int index, bool isRight, const tString& text) {
    const bool isSelected = index == radar.selectedMarker;
    const int width = tGraphics::GetTextExtent(kRadarFont, text).width + 4;
    const tScreenPoint corner{isRight ? box.right + 1 - width : box.left,
                              box.bottom + 1 - (index + 1) * cell.height};
    canvas.SetColor(kSlotFill, isSelected ? colours.ink : colours.ground);
    canvas.DrawBox(tRect::At(corner, {width, cell.height}));
    canvas.SetColor(kSlotText, isSelected ? colours.selectedText : colours.ink);
    canvas.DrawText(corner.x + 2, corner.y, text);
  }

  tCanvas& canvas;
  const tRect box;
  const tRadarSight& radar;
  const tRadarElementColours& colours;
  const tSize cell = tGraphics::GetTextExtent(kRadarFont, "XXXX");
};

}  // namespace

tString FormatRange(float nauticalMiles) {
  constexpr int kParts = 32;
  const float parts = nauticalMiles * kParts;
  if (!(parts >= 1 && parts < kParts && parts == std::floor(parts))) {
    return DecimalText(nauticalMiles, 1);
  }
  const int common = std::gcd(static_cast<int>(parts), kParts);
  return IntText(static_cast<int>(parts) / common) + "/" + IntText(kParts / common);
}

std::vector<tRect> RadarTextPlaces(const tRect& box, const tRadarSight& radar) {
  std::vector<tRect> places;
  for (const tCornerText& text : TopLeftTexts(box, radar)) places.push_back(text.place);
  return places;
}

void DrawRadarReadouts(tCanvas& canvas, const tRect& box, const tRadarSight& radar) {
  tReadouts draw(canvas, box, radar);
  canvas.SetColor(kSlotTextOutline, ShownElements(radar.colours).ground);
  draw.State();
  canvas.SelectFont(kRadarFont);
  draw.TopLeft();
  draw.TopRight();
  draw.Markers();
}
