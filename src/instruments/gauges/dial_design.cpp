#include "instruments/gauges/dial_design.h"

#include <cmath>

#include "core/geo/angle.h"
#include "core/geo/rounding.h"
#include "graphics/colours.h"
#include "graphics/display.h"
#include "graphics/graphics.h"
#include "graphics/skin_files.h"
#include "instruments/gauges/card_roots.h"
#include "instruments/gauges/dial_scale.h"
#include "instruments/gauges/dial_xml.h"
#include "kernel/host/frame_buffer.h"
#include "ui/toolkit/fitted_text.h"

namespace {

constexpr int kInk = kColourInk, kPaper = kColourPaper, kRedNeedle = kColourCourse;
constexpr int kBlueRing = kColourSelectedGround, kBlueFace = kColourWaterTemperature;
constexpr int kLight = kColourSeparator, kDark = kColourSubdued, kLeaf = kColourGrid;

/** By tGaugeColours. */
constexpr tDialColours kSchemes[] = {
    {kInk, kDark, kInk, kRedNeedle, kInk, kLeaf, kDark, kLeaf, kInk},
    {kInk, kBlueRing, kBlueFace, kRedNeedle, kInk, kLight, kBlueFace, kLight, kBlueFace},
    {kInk, kColourRouteLeg, kPaper, kRedNeedle, kInk, kInk, kDark, kRedNeedle, kPaper},
    {kInk, kLeaf, kPaper, kRedNeedle, kInk, kInk, kDark, kInk, kColourTemperature2},
    {kInk, kBlueRing, kPaper, kRedNeedle, kInk, kInk, kLight, kInk, kPaper},
};

constexpr int kLongestSide = kScreenWidth;
constexpr int kLongestDefinition = 64 << 10;

}  // namespace

tDialDesign::tDialDesign(const tDialInfo& settings, tSize wanted, int font)
    : info(settings), size(wanted) {
  const tDialMeasures measures = LoadImage();
  const tSize ordered{measures.dialsize[0], measures.dialsize[1]};
  if (!ordered.IsEmpty()) size = ordered;
  size = {std::clamp(size.width, 1, kLongestSide), std::clamp(size.height, 1, kLongestSide)};
  Measure(measures, font);
  if (info.showticks) LayOutTexts();
}

tDialColours tDialDesign::Colours() const {
  const auto scheme = static_cast<std::size_t>(info.colorscheme);
  tDialColours colours = kSchemes[std::min(scheme, std::size(kSchemes) - 1)];
  if (hasImage && info.showbezel) return colours;
  // Without a face of its own the scale stands on the page, and takes the page's ink. At night
  // every face is as dark as the page, and only the bezel tells the schemes apart.
  if (info.transparency > 0 || (!info.showbezel && colours.text == kInk) || tDisplay::IsNight()) {
    colours.face = kColourPage;
    colours.tick = colours.text = kColourText;
    colours.textEdge = kColourTextOutline;
  }
  return colours;
}

tDialMeasures tDialDesign::LoadImage() {
  tDialMeasures measures;
  if (info.imagename.IsEmpty()) return measures;
  for (const std::string& root : CardRoots()) {
    const std::string path = root + info.imagename.ToUtf8();
    const auto definition = ReadWholeFile(path + ".gdx", kLongestDefinition);
    if (!definition || !image.Load(path + ".gif")) continue;
    hasImage = true;
    ReadDialDefinition(*definition, info, measures);
    break;
  }
  return measures;
}

void tDialDesign::Measure(const tDialMeasures& measures, int font) {
  const double scaleX = hasImage ? static_cast<double>(size.width) / image.Width() : 1;
  const double scaleY = hasImage ? static_cast<double>(size.height) / image.Height() : 1;
  const auto scaled = [](int pixels, double scale) {
    return static_cast<int>(std::clamp<double>(pixels * scale, 0, kLongestSide));
  };
  const auto given = [&](int pixels, int otherwise) {
    return pixels != 0 ? scaled(pixels, scaleX) : std::max(otherwise, 0);
  };

  centre = {size.width / 2, size.height / 2};
  faceRadius = std::min(size.width, size.height) / 2;
  bezelRadius = faceRadius - given(measures.bezelthickness, faceRadius - 87 * faceRadius / 100);
  bezelRadius = std::max(bezelRadius, 0);
  minorTickRadius = given(measures.minortickradius, 90 * bezelRadius / 100);
  majorTickRadius = given(measures.majortickradius, minorTickRadius - 5);
  hubRadius = 8 * bezelRadius / 100;
  const auto [pivotX, pivotY] = measures.needlecenter;
  pivot = pivotX || pivotY ? tScreenPoint(scaled(pivotX, scaleX), scaled(pivotY, scaleY)) : centre;

  const std::array percent = info.dialKind == tDialKind::Clock     ? std::array{70, 90, 90}
                             : info.dialKind == tDialKind::Compass ? std::array{70, 50, 0}
                                                                   : std::array{90, 90, 90};
  for (std::size_t i = 0; i < percent.size(); ++i) {
    needleLengths[i] =
        given(i == 0 ? measures.needlelength : 0, minorTickRadius * percent[i] / 100);
  }

  // Figures grow with the dial: a large one is read from further away.
  const tFontMetrics metrics = tGraphics::GetFontMetrics(font);
  textRadius = majorTickRadius - (metrics.height - metrics.descent);
  const int height = std::max(metrics.height + 1, faceRadius / 6);
  labelFont = tGraphics::FitTextFont("20", height, {(textRadius - hubRadius) / 2 - 7, height});
}

double tDialDesign::LabelRadius(const tDialTick& tick) const {
  const tSize extent = tGraphics::GetTextExtent(labelFont, tick.label);
  const double angle = tick.degrees * kRadiansPerDegree;
  const double reach =
      std::abs(std::sin(angle)) * extent.width / 2 + std::abs(std::cos(angle)) * extent.height / 3;
  const double gap = 1 + extent.height / 10.0;
  return majorTickRadius - gap - reach;
}

bool tDialDesign::RunsIntoFigures(const tLine& line) const {
  const tSize own = tGraphics::GetTextExtent(line.font, line.text);
  return std::ranges::any_of(tDialScale(info).Ticks(), [&](const tDialTick& tick) {
    if (tick.label.IsEmpty()) return false;
    const tSize other = tGraphics::GetTextExtent(labelFont, tick.label);
    const double angle = tick.degrees * kRadiansPerDegree, radius = LabelRadius(tick);
    // The letters fill two thirds of a line's height.
    return std::abs(centre.x + radius * std::sin(angle) - line.middle.x) <
               (own.width + other.width) / 2 &&
           std::abs(centre.y - radius * std::cos(angle) - line.middle.y) <
               (own.height + other.height) / 3;
  });
}

int tDialDesign::LineHeight() const {
  const int labelHeight = tGraphics::GetFontMetrics(labelFont).height;
  return std::min(labelHeight, std::max(labelHeight * 3 / 4, 13));
}

void tDialDesign::LayOutTexts() {
  const tDialScale scale(info);
  std::vector<tString> texts;
  if (!info.dialtext.IsEmpty()) texts.push_back(info.dialtext);
  if (info.showunits && !info.unitstext.IsEmpty()) texts.push_back(info.unitstext);
  if (scale.CountsThousands() && info.dialKind != tDialKind::Clock) texts.push_back("x1000");

  constexpr int kDirections[] = {0, 180, 90, 270};  // by tTextPlacement
  const int degrees = kDirections[static_cast<unsigned>(info.textplacement) % 4];
  const int count = static_cast<int>(texts.size());
  const int labelHeight = tGraphics::GetFontMetrics(labelFont).height;
  const int free = scale.IsAngleInRange(degrees) ? textRadius - labelHeight / 2 : bezelRadius;
  const double away = hubRadius + (free - hubRadius) * (count == 1 ? 0.75 : 0.66);
  lines = LinesAt(texts, degrees, away);

  // A long caption has more room nearer to the hub.
  const auto isInTheWay = [&](const tLine& line) { return RunsIntoFigures(line); };
  if (info.dialstyle == tDialStyle::Counter || std::ranges::none_of(lines, isInTheWay)) return;
  for (double nearer = away - 1; nearer >= hubRadius + count * LineHeight() / 2; --nearer) {
    std::vector<tLine> moved = LinesAt(texts, degrees, nearer);
    if (std::ranges::any_of(moved, isInTheWay)) continue;
    lines = std::move(moved);
    return;
  }
}

std::vector<tDialDesign::tLine> tDialDesign::LinesAt(const std::vector<tString>& texts, int degrees,
                                                     double away) const {
  const int count = static_cast<int>(texts.size()), lineHeight = LineHeight();
  std::vector<tLine> placed;
  const double x = centre.x + away * std::sin(degrees * kRadiansPerDegree);
  double y =
      centre.y - away * std::cos(degrees * kRadiansPerDegree) - (count - 1) * lineHeight / 2.0;

  for (const tString& text : texts) {
    // As wide as the face is at this height, but not out to the figures of the scale.
    const double reach = std::abs(y - centre.y) + lineHeight / 2.0;
    const double half = std::sqrt(std::max(minorTickRadius * minorTickRadius - reach * reach, 0.0));
    const int room = std::clamp(RoundToInt32(2 * (half - std::abs(x - centre.x))), faceRadius / 2,
                                faceRadius * 9 / 10);
    const int font = tGraphics::FitTextFont(text, lineHeight, {room, lineHeight});
    const tFittedText fitted = FitLine(text, font, room);
    placed.push_back({fitted.text, fitted.font, {RoundToInt32(x), RoundToInt32(y)}});
    y += lineHeight;
  }
  return placed;
}

tRect tDialDesign::UsedRect() const {
  const tRect whole = tRect::At({0, 0}, size);
  if (info.showbezel || info.dialstyle == tDialStyle::Counter) return whole;

  tRect used{centre.x, centre.y, centre.x, centre.y};
  const auto hold = [&](double x, double y, int halfWidth, int halfHeight) {
    const int column = RoundToInt32(x), row = RoundToInt32(y);
    used = {std::min(used.left, column - halfWidth), std::min(used.top, row - halfHeight),
            std::max(used.right, column + halfWidth), std::max(used.bottom, row + halfHeight)};
  };
  const auto holdRim = [&](double degrees, int radius, int margin) {
    const double angle = degrees * kRadiansPerDegree;
    hold(centre.x + radius * std::sin(angle), centre.y - radius * std::cos(angle), margin, margin);
  };

  const tDialScale scale(info);
  for (const int end : {info.startAngle, info.endAngle}) {
    holdRim(end, faceRadius, 2);
    holdRim(end, textRadius, tGraphics::GetFontMetrics(labelFont).height);
  }
  for (const int degrees : {0, 90, 180, 270}) {
    if (scale.IsAngleInRange(degrees)) holdRim(degrees, faceRadius, 0);
  }
  hold(pivot.x, pivot.y, hubRadius + 1, hubRadius + 1);
  for (const tLine& line : lines) {
    const tSize extent = tGraphics::GetTextExtent(line.font, line.text);
    hold(line.middle.x, line.middle.y, extent.width / 2 + 1, extent.height / 2 + 1);
  }
  return used.And(whole);
}
