#include <algorithm>
#include <bit>

#include "codec/jpeg2000/decoder.h"

namespace {

constexpr int64_t kLargestEnlargement = 32;

/** Codes that are answered without looking at the picture. */
int32_t RefusalToSet(int32_t code) {
  switch (code) {
    case 40:
    case 41:
    case 42:
    case 43:
    case 65:
    case 67:
      return kJ2kUnavailableParameter;
    case 8:
    case 63:
    case 64:
      return kJ2kUnknownParameter;
    default:
      break;
  }
  const bool isReadOnly =
      (code >= 1 && code <= 15) || (code >= 60 && code <= 62) || (code >= 70 && code <= 76);
  return isReadOnly ? kJ2kReadOnlyParameter : kJ2kUnknownParameter;
}

int32_t SetScale(tJ2kDecoder& decoder, int64_t factor, bool reduces) {
  if (!reduces && factor > kLargestEnlargement) return kJ2kScaledAway;
  if (factor <= 0 || factor > 0x80000000 || !std::has_single_bit(static_cast<uint64_t>(factor))) {
    return kJ2kBadValue;
  }
  const tJ2kScale scale{reduces ? static_cast<uint32_t>(factor) : 1,
                        reduces ? 1 : static_cast<uint32_t>(factor)};
  for (const tJ2kComponent& component : decoder.image.components) {
    if (scale.Area(component.area).IsEmpty()) return kJ2kScaledAway;
  }
  decoder.options.scale = scale;
  return kJ2kOk;
}

int32_t SetFlag(bool& flag, int64_t value, bool onlyZeroOrOne) {
  if (onlyZeroOrOne && value != 0 && value != 1) return kJ2kBadValue;
  flag = value != 0;
  return kJ2kOk;
}

int32_t CheckColourSpace(const tJ2kDecoder& decoder, int64_t space) {
  if (space < kJ2kGrey || space > kJ2kLab || space % 10) return kJ2kBadValue;
  return space == decoder.file.Colour().space ? kJ2kOk : kJ2kWrongColourSpace;
}

int32_t SetPagedInput(tJ2kDecoder& decoder, int64_t value) {
  if ((value == 1 && !decoder.stream->IsPaged()) || (value == 0 && decoder.stream->IsPaged())) {
    decoder.stream.emplace(decoder.memory, decoder.source, value ? tJ2kStream::kPageSize : 0);
  }
  return kJ2kOk;
}

int32_t Set(tJ2kDecoder& decoder, int32_t code, tJ2kValue value) {
  tJ2kOptions& options = decoder.options;
  switch (code) {
    case kJ2kForce32Bit:
      return SetFlag(options.force32Bit, value.number, false);
    case kJ2kColourSpace:
      return CheckColourSpace(decoder, value.number);
    case kJ2kByteOrder:
      return SetFlag(options.otherByteOrder, value.number, true);
    case kJ2kReduction:
      return SetScale(decoder, value.number, true);
    case kJ2kEnlargement:
      return SetScale(decoder, value.number, false);
    case kJ2kPagedInput:
      return SetPagedInput(decoder, value.number);
    case kJ2kExpandBilevel:
      return SetFlag(options.expandBilevel, value.number, false);
    case kJ2kRowFunction:
      options.row = value.row;
      return kJ2kOk;
    case kJ2kRowArgument:
      options.rowArgument = value.pointer;
      return kJ2kOk;
    case kJ2kAbortFunction:
      options.abort.function = value.abort;
      return kJ2kOk;
    case kJ2kAbortArgument:
      options.abort.argument = value.pointer;
      return kJ2kOk;
    default:
      return RefusalToSet(code);
  }
}

/** Parameters of the whole picture. False for others. */
bool GetOfImage(const tJ2kDecoder& decoder, int32_t code, tJ2kValue& value) {
  const tJ2kImage& image = decoder.image;
  const tJ2kOptions& options = decoder.options;
  switch (code) {
    case kJ2kComponentCount:
      value = static_cast<int64_t>(image.components.size());
      break;
    case kJ2kTileWidth:
      value = image.tileWidth;
      break;
    case kJ2kTileHeight:
      value = image.tileHeight;
      break;
    case kJ2kTileCount:
      value = image.TileCount();
      break;
    case kJ2kIsJp2:
      value = decoder.file.IsJp2();
      break;
    case kJ2kXsiz:
      value = image.area.x1;
      break;
    case kJ2kYsiz:
      value = image.area.y1;
      break;
    case kJ2kXOsiz:
      value = image.area.x0;
      break;
    case kJ2kYOsiz:
      value = image.area.y0;
      break;
    case kJ2kXTOsiz:
      value = image.tileX;
      break;
    case kJ2kYTOsiz:
      value = image.tileY;
      break;
    case kJ2kForce32Bit:
      value = options.force32Bit;
      break;
    case kJ2kColourSpace:
      value = decoder.file.Colour().space + decoder.file.HasPalette();
      break;
    case kJ2kByteOrder:
      value = options.otherByteOrder;
      break;
    case kJ2kExpandBilevel:
      value = options.expandBilevel;
      break;
    case kJ2kRowFunction:
      value = options.row;
      break;
    case kJ2kRowArgument:
      value = options.rowArgument;
      break;
    case kJ2kAbortFunction:
      value = options.abort.function;
      break;
    case kJ2kAbortArgument:
      value = options.abort.argument;
      break;
    default:
      return false;
  }
  return true;
}

bool GetOfComponent(const tJ2kDecoder& decoder, int32_t code, uint32_t component,
                    tJ2kValue& value) {
  const tJ2kComponent& info = decoder.image.components[component];
  const tJ2kRect area = decoder.options.scale.Area(info.area);
  switch (code) {
    case kJ2kWidth:
      value = area.Width();
      break;
    case kJ2kHeight:
      value = area.Height();
      break;
    case kJ2kDepth:
      value = info.depth;
      break;
    case kJ2kSigned:
      value = info.isSigned;
      break;
    default:
      return false;
  }
  return true;
}

int32_t GetOfTile(const tJ2kTileCoding& tile, int32_t code, uint32_t component, tJ2kValue& value) {
  const tJ2kComponentCoding& coding = tile.components[component];
  const tJ2kBlockStyle& blocks = coding.blocks;
  switch (code) {
    case kJ2kPacketMarkers:
      value = tile.sop | tile.eph << 1;
      break;
    case kJ2kProgression:
      value = tile.progression;
      break;
    case kJ2kLayers:
      value = tile.layers;
      break;
    case kJ2kGuardBits:
      value = coding.guardBits;
      break;
    case kJ2kReversible:
      value = coding.reversible;
      break;
    case kJ2kLevels:
      value = coding.levels;
      break;
    case kJ2kBlockWidth:
      value = 1 << coding.xcb;
      break;
    case kJ2kBlockHeight:
      value = 1 << coding.ycb;
      break;
    case kJ2kBlockStyle:
      value = blocks.bypass | blocks.reset << 1 | blocks.terminate << 2 | blocks.causal << 3 |
              blocks.predictable << 4 | blocks.segmentation << 5;
      break;
    default:
      return kJ2kUnknownParameter;
  }
  return kJ2kOk;
}

int32_t Get(tJ2kDecoder& decoder, int32_t code, tJ2kValue& value, int32_t tile, int32_t channel) {
  constexpr int32_t kUnavailable[] = {40, 41, 42, 43, 63, 64, 65, 67};
  if (std::find(std::begin(kUnavailable), std::end(kUnavailable), code) != std::end(kUnavailable)) {
    return kJ2kUnavailableParameter;
  }
  if (GetOfImage(decoder, code, value)) return kJ2kOk;
  const auto& channels = decoder.file.Channels();
  J2kRequire(channel >= 0 && static_cast<uint32_t>(channel) < channels.size(), kJ2kBadComponent);
  const uint32_t component = channels[static_cast<uint32_t>(channel)];
  if (GetOfComponent(decoder, code, component, value)) return kJ2kOk;
  J2kRequire(tile >= 0 && static_cast<uint32_t>(tile) < decoder.image.TileCount(), kJ2kBadTile);
  if (code < kJ2kPacketMarkers || code > kJ2kBlockStyle) return kJ2kUnknownParameter;
  return GetOfTile(J2kCodingOfTile(decoder, static_cast<uint32_t>(tile)), code, component, value);
}

}  // namespace

int32_t J2kSetParameter(tJ2kDecoder* decoder, int32_t code, tJ2kValue value) {
  return J2kWith(decoder, [&](tJ2kDecoder& d) { return Set(d, code, value); });
}

int32_t J2kGetParameter(tJ2kDecoder* decoder, int32_t code, tJ2kValue* value, int32_t tile,
                        int32_t channel) {
  return J2kWith(decoder, [&](tJ2kDecoder& d) {
    return value ? Get(d, code, *value, tile, channel) : int32_t{kJ2kNullArgument};
  });
}
