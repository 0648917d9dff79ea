#include "codec/jpeg2000/headers.h"

#include "codec/jpeg2000/failure.h"

namespace {

enum tMarker : uint16_t {
  kSoc = 0xFF4F,
  kSot = 0xFF90,
  kSod = 0xFF93,
  kEoc = 0xFFD9,
  kSiz = 0xFF51,
  kCod = 0xFF52,
  kCoc = 0xFF53,
  kTlm = 0xFF55,
  kPlm = 0xFF57,
  kPlt = 0xFF58,
  kQcd = 0xFF5C,
  kQcc = 0xFF5D,
  kRgn = 0xFF5E,
  kPoc = 0xFF5F,
  kPpm = 0xFF60,
  kPpt = 0xFF61,
  kCom = 0xFF64,
  kSop = 0xFF91,
};

constexpr uint32_t kMaxComponents = 16384;
constexpr uint32_t kMaxTiles = 65535;
// Beyond them a small file could keep the decoder busy for minutes.
constexpr uint64_t kMaxSamples = uint64_t{1} << 32;
constexpr uint64_t kMaxTileComponents = 1 << 24;

/** The contents of one marker segment, read in order. */
class tSegment {
 public:
  tSegment(tJ2kStream& stream, uint32_t position, uint32_t length)
      : stream(stream), position(position), length(length) {}

  uint32_t Position() const { return position; }
  /** As it is written in the segment: with its own two bytes, which are read already. */
  uint32_t Length() const { return length; }

  uint32_t U8() {
    const int byte = stream.Peek(position++);
    J2kRequire(byte >= 0, kJ2kDataEnded);
    return static_cast<uint32_t>(byte);
  }
  uint32_t U16() {
    position += 2;
    return stream.U16(position - 2);
  }
  uint32_t U32() {
    position += 4;
    return stream.U32(position - 4);
  }
  /** For contents that are read later, if at all. */
  void RequireWhole() {
    J2kRequire(length <= 4 || stream.Peek(position + length - 5) >= 0, kJ2kDataEnded);
  }
  uint32_t Component(const tJ2kImage& image) {
    const uint32_t index = ComponentIndex(image);
    J2kRequire(index < image.components.size(), kJ2kBadSegment);
    return index;
  }
  /** Pictures of many components number them with two bytes. */
  uint32_t ComponentIndex(const tJ2kImage& image) { return IndexSize(image) == 2 ? U16() : U8(); }
  static uint32_t IndexSize(const tJ2kImage& image) {
    return image.components.size() > 256 ? 2 : 1;
  }

 private:
  tJ2kStream& stream;
  uint32_t position;
  uint32_t length;
};

void Check(bool condition) { J2kRequire(condition, kJ2kBadSegment); }

/** What a segment changes: the picture, in the main header, or one tile. */
struct tTarget {
  tJ2kImage* image;  // null in a tile-part header
  const tJ2kImage& shape;
  tJ2kTileCoding& coding;
  tJ2kVector<tJ2kStretch>& packedHeaders;

  bool InTile() const { return !image; }
};

void ReadSize(tSegment& in, tTarget& target) {
  tJ2kImage& image = *target.image;
  Check(in.Length() >= 41 && image.components.empty());
  in.U16();  // capabilities
  image.area.x1 = in.U32();
  image.area.y1 = in.U32();
  image.area.x0 = in.U32();
  image.area.y0 = in.U32();
  image.tileWidth = in.U32();
  image.tileHeight = in.U32();
  image.tileX = in.U32();
  image.tileY = in.U32();
  const uint32_t count = in.U16();
  J2kRequire(count > 0 && count <= kMaxComponents, kJ2kBadComponentCount);
  Check(in.Length() == 38 + 3 * count);
  Check(!image.area.IsEmpty() && image.tileWidth && image.tileHeight);
  J2kRequire(image.tileX <= image.area.x0 && image.tileY <= image.area.y0 &&
                 uint64_t{image.tileX} + image.tileWidth > image.area.x0 &&
                 uint64_t{image.tileY} + image.tileHeight > image.area.y0,
             kJ2kBadOrigin);
  image.tilesAcross = CeilDivide(image.area.x1 - image.tileX, image.tileWidth);
  image.tilesDown = CeilDivide(image.area.y1 - image.tileY, image.tileHeight);
  const uint64_t tiles = uint64_t{image.tilesAcross} * image.tilesDown;
  Check(tiles <= kMaxTiles);

  image.components.resize(count);
  uint64_t samples = 0;
  for (tJ2kComponent& component : image.components) {
    const uint32_t depth = in.U8();
    component.depth = static_cast<uint8_t>((depth & 0x7F) + 1);
    component.isSigned = depth & 0x80;
    component.dx = static_cast<uint8_t>(in.U8());
    component.dy = static_cast<uint8_t>(in.U8());
    Check(component.dx && component.dy);
    J2kRequire(component.depth <= 32, kJ2kUnsupported);
    component.area = image.area.Divided(component.dx, component.dy);
    samples += component.area.Area();
  }
  J2kRequire(samples <= kMaxSamples && tiles * count <= kMaxTileComponents, kJ2kUnsupported);
  image.coding.components.resize(count);
}

/** The fields that the default style and that of one component have in common. */
tJ2kComponentCoding ReadStyle(tSegment& in, bool ownPrecincts, uint32_t lengthWithout) {
  tJ2kComponentCoding style;
  const uint32_t levels = in.U8();
  const uint32_t xcb = in.U8() + 2;
  const uint32_t ycb = in.U8() + 2;
  const uint32_t flags = in.U8();
  J2kRequire((flags & 0xC0) == 0, kJ2kUnsupported);  // blocks coded for high throughput
  Check(levels <= kJ2kMaxLevels && xcb <= 10 && ycb <= 10 && xcb + ycb <= 12);
  style.levels = static_cast<uint8_t>(levels);
  style.xcb = static_cast<uint8_t>(xcb);
  style.ycb = static_cast<uint8_t>(ycb);
  style.blocks = {.bypass = (flags & 1) != 0,
                  .reset = (flags & 2) != 0,
                  .terminate = (flags & 4) != 0,
                  .causal = (flags & 8) != 0,
                  .predictable = (flags & 16) != 0,
                  .segmentation = (flags & 32) != 0};
  style.reversible = in.U8() == 1;
  Check(in.Length() == lengthWithout + (ownPrecincts ? levels + 1 : 0));
  style.precincts.fill(0xFF);
  for (uint32_t r = 0; ownPrecincts && r <= levels; ++r) {
    style.precincts[r] = static_cast<uint8_t>(in.U8());
    // The bands above the lowest resolution halve the precinct, so it must be halvable.
    Check(r == 0 || ((style.precincts[r] & 0x0F) && (style.precincts[r] & 0xF0)));
  }
  return style;
}

void StoreStyle(tJ2kComponentCoding& to, const tJ2kComponentCoding& style, tJ2kRank rank) {
  if (rank < to.styleRank) return;
  to.styleRank = rank;
  to.levels = style.levels;
  to.xcb = style.xcb;
  to.ycb = style.ycb;
  to.blocks = style.blocks;
  to.reversible = style.reversible;
  to.precincts = style.precincts;
}

void ReadDefaultStyle(tSegment& in, tTarget& target) {
  Check(in.Length() >= 12);
  const uint32_t flags = in.U8();
  const uint32_t progression = in.U8();
  Check(progression < kProgressionCount);
  const uint32_t layers = in.U16();
  const uint32_t transform = in.U8();
  const tJ2kComponentCoding style = ReadStyle(in, flags & 1, 12);
  const tJ2kRank rank = target.InTile() ? kTileDefault : kMainDefault;
  tJ2kTileCoding& coding = target.coding;
  if (rank >= coding.rank) {
    coding.rank = rank;
    coding.progression = static_cast<uint8_t>(progression);
    coding.layers = static_cast<uint16_t>(layers);
    coding.componentTransform = transform != 0;
    coding.sop = flags & 2;
    coding.eph = flags & 4;
  }
  for (tJ2kComponentCoding& component : coding.components) StoreStyle(component, style, rank);
}

void ReadComponentStyle(tSegment& in, tTarget& target) {
  const uint32_t fixed = 8 + tSegment::IndexSize(target.shape);
  Check(in.Length() >= fixed);
  const uint32_t component = in.Component(target.shape);
  const bool ownPrecincts = in.U8() & 1;
  const tJ2kComponentCoding style = ReadStyle(in, ownPrecincts, fixed);
  StoreStyle(target.coding.components[component], style,
             target.InTile() ? kTileComponent : kMainComponent);
}

/** `before` counts the segment's bytes in front of the steps. */
tJ2kComponentCoding ReadSteps(tSegment& in, uint32_t before) {
  tJ2kComponentCoding result;
  const uint32_t style = in.U8();
  result.quantisation = style & 0x1F;
  result.guardBits = static_cast<uint8_t>(style >> 5);
  Check(result.quantisation <= 2 && in.Length() > before);
  const uint32_t bytes = in.Length() - before;
  const uint32_t size = result.quantisation == 0 ? 1 : 2;
  const uint32_t count = bytes / size;
  Check(bytes % size == 0 && count <= kJ2kMaxSteps);
  Check(result.quantisation == 1 ? count == 1 : count % 3 == 1);
  for (uint32_t i = 0; i < count; ++i) {
    result.steps[i] = static_cast<uint16_t>(size == 1 ? (in.U8() >> 3) << 11 : in.U16());
  }
  return result;
}

void StoreSteps(tJ2kComponentCoding& to, const tJ2kComponentCoding& steps, tJ2kRank rank) {
  if (rank < to.quantisationRank) return;
  to.quantisationRank = rank;
  to.quantisation = steps.quantisation;
  to.guardBits = steps.guardBits;
  to.steps = steps.steps;
}

void ReadDefaultSteps(tSegment& in, tTarget& target) {
  Check(in.Length() >= 4);
  const tJ2kComponentCoding steps = ReadSteps(in, 3);
  for (tJ2kComponentCoding& component : target.coding.components) {
    StoreSteps(component, steps, target.InTile() ? kTileDefault : kMainDefault);
  }
}

void ReadComponentSteps(tSegment& in, tTarget& target) {
  Check(in.Length() > 4 && in.Length() <= 199);
  const uint32_t component = in.Component(target.shape);
  StoreSteps(target.coding.components[component],
             ReadSteps(in, 3 + tSegment::IndexSize(target.shape)),
             target.InTile() ? kTileComponent : kMainComponent);
}

void ReadRegionOfInterest(tSegment& in, tTarget& target) {
  Check(in.Length() == 4 + tSegment::IndexSize(target.shape));
  const uint32_t component = in.Component(target.shape);
  J2kRequire(in.U8() == 0, kJ2kUnsupported);
  target.coding.components[component].roiShift = static_cast<uint8_t>(in.U8());
}

void ReadProgressionChanges(tSegment& in, tTarget& target) {
  Check(in.Length() >= 2);
  // The first ones of a tile take the place of the main header's.
  if (target.InTile() && !target.coding.ownChanges) {
    target.coding.changes.clear();
    target.coding.ownChanges = true;
  }
  const uint32_t size = 5 + 2 * tSegment::IndexSize(target.shape);
  for (uint32_t count = (in.Length() - 2) / size; count; --count) {
    tJ2kVolume volume{};
    volume.firstResolution = in.U8();
    volume.firstComponent = in.ComponentIndex(target.shape);
    volume.endLayer = in.U16();
    volume.endResolution = in.U8();
    volume.endComponent = in.ComponentIndex(target.shape);
    // One byte cannot say 256.
    if (volume.endComponent == 0) volume.endComponent = kMaxComponents;
    volume.progression = static_cast<uint8_t>(in.U8());
    target.coding.changes.push_back(volume);
  }
}

void ReadPackedHeaders(tSegment& in, tTarget& target) {
  Check(in.Length() >= (target.InTile() ? 4u : 7u));
  const uint32_t index = in.U8();
  auto& packed = target.packedHeaders;
  if (packed.size() <= index) packed.resize(index + 1);
  packed[index] = {in.Position(), in.Length() - 3};
}

void ReadTilePartLengths(tSegment& in, tTarget& target) {
  Check(in.Length() > 5);
  auto& all = target.image->tilePartLengths;
  const uint32_t index = in.U8();
  const uint32_t sizes = in.U8();
  const uint32_t tileSize = sizes >> 4 & 3;
  const bool longLengths = sizes >> 6 & 1;
  Check(tileSize < 3);
  while (all.size() <= index) all.emplace_back();
  Check(all[index].empty());
  const uint32_t count = (in.Length() - 4) / (tileSize + (longLengths ? 4 : 2));
  for (uint32_t i = 0; i < count; ++i) {
    const uint32_t tile = tileSize == 0 ? i : tileSize == 1 ? in.U8() : in.U16();
    all[index].push_back({tile, longLengths ? in.U32() : in.U16()});
  }
}

void ReadComment(tSegment& in, tTarget& target) {
  if (target.image) target.image->comments.push_back({in.Position(), in.Length() - 2});
  Check(in.U16() <= 1);
  in.RequireWhole();
}

struct tSegmentRule {
  uint16_t marker;
  void (*read)(tSegment&, tTarget&);  // null: may not stand there
};

constexpr tSegmentRule kMainRules[] = {
    {kSiz, ReadSize},
    {kCod, ReadDefaultStyle},
    {kCoc, ReadComponentStyle},
    {kTlm, ReadTilePartLengths},
    {kQcd, ReadDefaultSteps},
    {kQcc, ReadComponentSteps},
    {kRgn, ReadRegionOfInterest},
    {kPoc, ReadProgressionChanges},
    {kPpm, ReadPackedHeaders},
    {kCom, ReadComment},
    {kSoc, nullptr},
    {kPlt, nullptr},
    {kPpt, nullptr},
    {kSop, nullptr},
    {kSod, nullptr},
    {kEoc, nullptr},
};

constexpr tSegmentRule kTileRules[] = {
    {kCod, ReadDefaultStyle},
    {kCoc, ReadComponentStyle},
    {kQcd, ReadDefaultSteps},
    {kQcc, ReadComponentSteps},
    {kRgn, ReadRegionOfInterest},
    {kPoc, ReadProgressionChanges},
    {kPpt, ReadPackedHeaders},
    {kCom, ReadComment},
    {kSoc, nullptr},
    {kSiz, nullptr},
    {kTlm, nullptr},
    {kPlm, nullptr},
    {kPpm, nullptr},
    {kSot, nullptr},
    {kSop, nullptr},
    {kEoc, nullptr},
};

/** Reads one segment by its rule, or passes over one without; returns where the next one is. */
template <std::size_t count>
uint32_t ReadSegment(tJ2kStream& stream, uint32_t position, uint16_t marker, tTarget& target,
                     const tSegmentRule (&rules)[count]) {
  Check(marker >= 0xFF00);
  for (const tSegmentRule& rule : rules) Check(rule.marker != marker || rule.read);
  if (marker >= 0xFF30 && marker <= 0xFF3F) return position + 2;  // these have no length
  const uint32_t length = stream.U16(position + 2);
  Check(length >= 2 && position + 2 + length > position);
  tSegment segment(stream, position + 4, length);
  for (const tSegmentRule& rule : rules) {
    if (rule.marker == marker) rule.read(segment, target);
  }
  return position + 2 + length;
}

}  // namespace

void J2kReadMainHeader(tJ2kStream& stream, uint32_t start, tJ2kImage& image) {
  Check(stream.U16(start) == kSoc && stream.U16(start + 2) == kSiz);
  tTarget target{&image, image, image.coding, image.packedHeaders};
  uint32_t position = start + 2;
  while (true) {
    const uint16_t marker = stream.U16(position);
    if (marker == kSot) break;
    position = ReadSegment(stream, position, marker, target, kMainRules);
  }
  image.firstTilePart = position;
  Check(image.coding.rank != kUnset);
  for (const tJ2kComponentCoding& component : image.coding.components) {
    Check(component.quantisationRank != kUnset);
  }
}

tJ2kTilePart J2kReadTilePartStart(tJ2kStream& stream, uint32_t position, const tJ2kImage& image) {
  Check(stream.U16(position) == kSot && stream.U16(position + 2) == 10);
  const uint32_t tile = stream.U16(position + 4);
  Check(tile < image.TileCount());
  const uint32_t length = stream.U32(position + 6);
  return {tile, position, length ? position + length : 0, 0};
}

uint32_t J2kReadTilePartHeader(tJ2kStream& stream, const tJ2kTilePart& part, const tJ2kImage& image,
                               tJ2kTileCoding& coding, tJ2kVector<tJ2kStretch>& packedHeaders) {
  tTarget target{nullptr, image, coding, packedHeaders};
  uint32_t position = part.position + 12;
  while (true) {
    const uint16_t marker = stream.U16(position);
    if (marker == kSod) return position + 2;
    position = ReadSegment(stream, position, marker, target, kTileRules);
  }
}

bool J2kIsEndOfCodestream(tJ2kStream& stream, uint32_t position) {
  uint8_t marker[2];
  return stream.Read(position, 2, marker) < 2 || (marker[0] << 8 | marker[1]) == kEoc;
}
