#include "map/database/render/point_labels.h"

#include "core/geo/integer_maths.h"
#include "core/geo/rounding.h"
#include "graphics/display.h"
#include "map/database/at5/library.h"
#include "map/database/render/upright.h"

namespace {

using enum tAT5PointStyleAttributes::tField;

constexpr std::pair<int, tTextFlag> kPlacements[] = {{0x01, kTextRowTop}, {0x02, kTextBottom},
                                                     {0x04, kTextMiddle}, {0x08, kTextBaseline},
                                                     {0x20, kTextRight},  {0x40, kTextCentred}};

int FontOfSize(int size) { return size >= 19 ? 13 : size >= 15 ? 11 : size >= 13 ? 10 : 9; }

tScreenPoint Turned(tScreenPoint offset, int degrees) {
  const std::int64_t cosine = CosDeg16(degrees), sine = SinDeg16(degrees);
  return {static_cast<int>((offset.x * cosine + offset.y * sine) >> 16),
          static_cast<int>((offset.y * cosine - offset.x * sine) >> 16)};
}

}  // namespace

tPointLabels::tPointLabels(const tAT5PointStyleAttributes& style, const tViewTransform& view,
                           tMapColours colours)
    : style(style), view(view), colours(colours) {
  plain.iconSet = kAtlasIconSet;
  plain.font = FontOfSize(style.textSize);
  plain.textFlags = kTextOutlined | kTextMapLabel;
  for (const auto& [bit, flag] : kPlacements) {
    if (style.placement & bit) plain.textFlags |= flag;
  }
  const bool isInverted = tDisplay::IsNight() && style.textColour == kBlack;
  plain.textColour = isInverted ? std::uint8_t{kWhite} : style.textColour;
  plain.outlineColour = isInverted ? std::uint8_t{kBlack} : style.outlineColour;

  if (style.given & kLabelOffset) plain.offset = style.labelOffset;
  if (style.given & kScaledLabelOffset) {
    const tMercatorPoint& metres = style.scaledLabelOffset;
    if (metres.x != 0) plain.offset.x = RoundToInt16(metres.x / view.groundMetresPerPixel);
    plain.offset.y = RoundToInt16(metres.y / view.groundMetresPerPixel);
  }
}

tScreenPoint tPointLabels::SymbolOffset() const {
  tScreenPoint offset = style.symbolOffset;
  if (style.given & kScaledSymbolOffset) {
    offset = {TruncateToInt32(style.scaledSymbolOffset.x / view.groundMetresPerPixel),
              TruncateToInt32(style.scaledSymbolOffset.y / view.groundMetresPerPixel)};
  }
  if (style.given & kLabelOffset) return {offset.x, -offset.y};
  const float cosine = view.cosRotation, sine = view.sinRotation;
  return {int(offset.x * cosine) - int(offset.y * sine),
          -int(offset.y * cosine) - int(offset.x * sine)};
}

tLabelQueueEntry tPointLabels::Label(tScreenPoint pixel, int symbol, tString name, int angle,
                                     bool turnsWithView) const {
  tLabelQueueEntry label = plain;
  label.pixel = pixel;
  label.symbol = symbol;
  if (!HasText()) return label;
  label.text = std::move(name);
  label.text.ReplaceUnit('\r', '\n');
  label.angle = angle;
  if (turnsWithView) {
    const int turned = angle + view.rotation;
    label.angle = Upright(turned);
    label.offset = Turned(label.offset, style.foldsLast ? turned : label.angle);
  }
  if (label.angle == 0 && style.given & kBox) {
    constexpr int kNoFrame = 0x80;
    label.textFlags |= style.boxColour & kNoFrame ? kTextOnGround : kTextBoxed;
    label.boxColour = static_cast<std::uint8_t>(colours(style.boxColour & ~kNoFrame));
    label.boxTextColour = static_cast<std::uint8_t>(colours(style.boxTextColour));
  }
  return label;
}
