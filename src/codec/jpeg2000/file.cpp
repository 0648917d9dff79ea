#include "codec/jpeg2000/file.h"

#include <algorithm>
#include <cstring>

#include "codec/jpeg2000/failure.h"

struct tJ2kFile::tBox {
  uint32_t type;
  uint32_t contents;
  uint32_t end;  // 0: up to the end of the file
  uint32_t Length() const { return end - contents; }
};

tJ2kFile::tJ2kFile(tJ2kMemory& memory)
    : memory(memory),
      colours(&memory),
      palette(memory),
      mappings(&memory),
      definitions(&memory),
      channels(&memory),
      descriptions(&memory),
      requirements{0, 0, tJ2kVector<tRequirements::tFeature>(&memory)},
      notes(&memory) {}

bool tJ2kFile::Detect(tJ2kStream& stream, uint32_t& position) const {
  constexpr uint8_t kSignature[12] = {0, 0, 0, 12, 'j', 'P', ' ', ' ', 13, 10, 0x87, 10};
  uint8_t start[20];
  if (stream.Read(0, 20, start) < 20 || std::memcmp(start, kSignature, 12) != 0) return false;
  const uint32_t length = stream.U32(12);
  if (length < 20 || 12 + length < length || stream.U32(16) != J2kBoxType("ftyp")) return false;
  const auto isOurs = [](uint32_t brand) {
    return brand == J2kBoxType("jp2 ") || brand == J2kBoxType("jpx ");
  };
  bool found = false;
  uint8_t brand[4];
  for (uint32_t at = 8; !found && at + 4 <= length;
       at += at == 8 ? 8 : 4) {  // the second is a version
    if (stream.Read(12 + at, 4, brand) < 4) break;
    found = isOurs(J2kNumber(brand));
  }
  position = 12 + length;
  return found;
}

tJ2kFile::tBox tJ2kFile::ReadBox(tJ2kStream& stream, uint32_t position) const {
  uint64_t length = stream.U32(position);
  const uint32_t type = stream.U32(position + 4);
  uint32_t header = 8;
  if (length == 1) {
    J2kRequire(stream.U32(position + 8) == 0, kJ2kUnsupported);
    length = stream.U32(position + 12);
    header = 16;
  }
  J2kRequire(length == 0 || length >= header, kJ2kInconsistent);
  J2kRequire(position + length <= 0xFFFFFFFF, kJ2kUnsupported);
  return {type, position + header, length ? static_cast<uint32_t>(position + length) : 0};
}

uint32_t tJ2kFile::ReadUpToCodestream(tJ2kStream& stream) {
  uint32_t position = 0;
  isJp2 = Detect(stream, position);
  if (!isJp2) return 0;
  while (true) {
    const tBox box = ReadBox(stream, position);
    if (box.type == J2kBoxType("jp2c")) {
      trailing = box.end;
      return box.contents;
    }
    J2kRequire(box.end > position, kJ2kInconsistent);
    if (box.type == J2kBoxType("jp2h")) ReadHeader(stream, box);
    if (box.type == J2kBoxType("rreq")) ReadRequirements(stream, box);
    TakeNote(stream, box);
    position = box.end;
  }
}

bool tJ2kFile::TakeNote(tJ2kStream& stream, const tBox& box) {
  constexpr uint32_t kNotes[] = {J2kBoxType("jp2i"), J2kBoxType("uinf"), J2kBoxType("xml "),
                                 J2kBoxType("uuid")};
  if (std::find(std::begin(kNotes), std::end(kNotes), box.type) == std::end(kNotes)) return false;
  tNote note{box.type, {box.contents, box.end ? box.Length() : tJ2kStretch::kToEnd}, {}};
  if (box.type == J2kBoxType("uuid")) {
    J2kRequire(box.end == 0 || box.Length() >= note.id.size(), kJ2kBadSegment);
    J2kRequire(stream.Read(box.contents, 16, note.id.data()) == 16, kJ2kDataEnded);
    note.contents.position += 16;
    if (box.end) note.contents.length -= 16;
  }
  notes.push_back(note);
  return true;
}

void tJ2kFile::ReadTrailingNotes(tJ2kStream& stream) {
  while (trailing && stream.Peek(trailing + 7) >= 0) {
    const tBox box = ReadBox(stream, trailing);
    trailing = box.end;
    TakeNote(stream, box);
  }
  trailing = 0;
}

void tJ2kFile::ReadHeader(tJ2kStream& stream, const tBox& header) {
  for (uint32_t position = header.contents; position < header.end;) {
    const tBox box = ReadBox(stream, position);
    J2kRequire(box.end > position, kJ2kInconsistent);
    switch (box.type) {
      case J2kBoxType("colr"):
        ReadColour(stream, box);
        break;
      case J2kBoxType("pclr"):
        if (!HasPalette()) ReadPalette(stream, box);
        break;
      case J2kBoxType("cmap"):
        if (!mappings.empty()) break;
        for (uint32_t at = box.contents; at + 4 <= box.end; at += 4) {
          mappings.push_back({stream.U16(at), stream.U8(at + 2), stream.U8(at + 3)});
        }
        break;
      case J2kBoxType("cdef"): {
        if (!definitions.empty()) break;
        const uint32_t count = stream.U16(box.contents);
        for (uint32_t i = 0, at = box.contents + 2; i < count; ++i, at += 6) {
          definitions.push_back({stream.U16(at), stream.U16(at + 2), stream.U16(at + 4)});
        }
        break;
      }
      case J2kBoxType("res "):
        ReadResolution(stream, box);
        break;
      default:
        break;
    }
    position = box.end;
  }
}

void tJ2kFile::ReadColour(tJ2kStream& stream, const tBox& box) {
  constexpr uint32_t kLabLength = 35;  // of a box with all seven values
  const uint32_t at = box.contents;
  const uint32_t method = stream.U8(at);
  tJ2kColour colour(memory);
  colour.precedence = static_cast<int8_t>(stream.U8(at + 1));
  colour.approximation = stream.U8(at + 2);
  if (method == 1) {
    switch (stream.U32(at + 3)) {
      case 12:
        colour.space = kJ2kCmyk;
        break;
      case 14:
        colour.space = kJ2kLab;
        colour.hasDefaultLab = box.Length() != kLabLength;
        for (uint32_t i = 0; !colour.hasDefaultLab && i < colour.lab.size(); ++i) {
          colour.lab[i] = static_cast<int32_t>(stream.U32(at + 7 + 4 * i));
        }
        break;
      case 16:
        colour.space = kJ2kSrgb;
        break;
      case 17:
        colour.space = kJ2kGrey;
        break;
      case 18:
        colour.space = kJ2kSycc;
        break;
      default:
        colour.precedence = -128;
        colour.approximation = 4;
    }
  } else if (method == 2 || method == 3) {
    J2kRequire(box.Length() >= 3, kJ2kWrongColourSpace);
    colour.space = kJ2kIcc;
    // In steps, so that only what is there takes memory.
    for (uint32_t from = at + 3; from < box.end;) {
      const uint32_t step = std::min(box.end - from, tJ2kStream::kPageSize);
      const std::size_t before = colour.icc.size();
      colour.icc.resize(before + step);
      J2kRequire(stream.Read(from, step, colour.icc.data() + before) == step, kJ2kShortRead);
      from += step;
    }
  }
  colours.push_back(std::move(colour));
  if (colours.back().precedence > precedence) {
    SelectColour(static_cast<uint32_t>(colours.size() - 1));
    precedence = colours.back().precedence;
  }
}

void tJ2kFile::SelectColour(uint32_t index) {
  J2kRequire(index < colours.size(), kJ2kBadColourIndex);
  if (colours[index].space == kJ2kIcc) J2kAnalyseIcc(colours[index].icc);
  current = index;
}

void tJ2kFile::ReadPalette(tJ2kStream& stream, const tBox& box) {
  uint32_t at = box.contents + 3;
  palette.entries = stream.U16(box.contents);
  const uint32_t columns = stream.U8(box.contents + 2);
  for (uint32_t i = 0; i < columns; ++i) {
    const uint32_t depth = stream.U8(at++);
    J2kRequire((depth & 0x7F) < 32, kJ2kUnsupported);
    palette.columns.push_back({static_cast<uint8_t>((depth & 0x7F) + 1), depth >> 7 != 0});
  }
  J2kRequire(palette.entries && columns, kJ2kBadMapping);
  for (uint32_t entry = 0; entry < palette.entries; ++entry) {
    for (const tJ2kPaletteColumn& column : palette.columns) {
      uint32_t value = 0;
      for (int bytes = (column.depth + 7) / 8; bytes; --bytes) value = value << 8 | stream.U8(at++);
      palette.values.push_back(static_cast<int32_t>(value));
    }
  }
}

void tJ2kFile::ReadResolution(tJ2kStream& stream, const tBox& outer) {
  for (uint32_t position = outer.contents; position < outer.end;) {
    const tBox box = ReadBox(stream, position);
    const bool ofDisplay = box.type == J2kBoxType("resd");
    J2kRequire((ofDisplay || box.type == J2kBoxType("resc")) && box.end == position + 18,
               kJ2kBadResolutionBox);
    const uint32_t at = box.contents;
    const auto fraction = [&](uint32_t number, uint32_t exponent) {
      return tJ2kFraction{stream.U16(number), stream.U16(number + 2),
                          static_cast<int8_t>(stream.U8(exponent))};
    };
    resolutions[ofDisplay] = {fraction(at, at + 8), fraction(at + 4, at + 9)};
    position = box.end;
  }
}

void tJ2kFile::ReadRequirements(tJ2kStream& stream, const tBox& box) {
  const uint32_t size = stream.U8(box.contents);
  J2kRequire(size == 1 || size == 2 || size == 4 || size == 8, kJ2kBadValue);
  uint32_t at = box.contents + 1;
  const auto mask = [&] {
    uint64_t value = 0;
    for (uint32_t i = 0; i < size; ++i) value = value << 8 | stream.U8(at++);
    return value;
  };
  requirements.understand = mask();
  requirements.decode = mask();
  requirements.features.clear();
  const uint32_t count = stream.U16(at);
  at += 2;
  for (uint32_t i = 0; i < count; ++i) {
    const uint16_t id = stream.U16(at);
    at += 2;
    requirements.features.push_back({id, mask()});
  }
}

uint32_t tJ2kFile::ColourCount() const {
  switch (Colour().space) {
    case kJ2kGrey:
      return 1;
    case kJ2kCmyk:
      return 4;
    case kJ2kIcc:
      return J2kAnalyseIcc(Colour().icc).channels;
    default:
      return 3;
  }
}

void tJ2kFile::DropRepeatedDefinitions(uint32_t channelCount) {
  if (definitions.size() <= channelCount) return;
  tJ2kVector<tDefinition> kept(&memory);
  tJ2kVector<bool> isDefined(0x10000, false, &memory);
  for (const tDefinition& definition : definitions) {
    if (definition.type != kJ2kColourChannel && isDefined[definition.channel]) continue;
    isDefined[definition.channel] = true;
    kept.push_back(definition);
  }
  definitions = std::move(kept);
}

void tJ2kFile::ChooseChannels(const tJ2kImage& image) {
  const auto componentCount = static_cast<uint32_t>(image.components.size());
  const auto columns = static_cast<uint32_t>(palette.columns.size());
  const uint32_t channelCount = componentCount + (HasPalette() ? columns - 1 : 0);
  channels.clear();
  descriptions.clear();
  CompleteColours(image);
  CompleteMappings(componentCount);
  DropRepeatedDefinitions(channelCount);
  const tJ2kVector<uint32_t> order = DescribeChannels(channelCount);
  ShowComponents(order, componentCount);
  if (HasPalette()) SortPalette(order);
}

void tJ2kFile::CompleteColours(const tJ2kImage& image) {
  if (colours.empty()) {
    // A bare codestream tells its colours only by how they are stored.
    tJ2kColour& colour = colours.emplace_back(memory);
    colour.space = image.coding.componentTransform ? kJ2kSrgb : kJ2kGrey;
  }
  for (tJ2kColour& colour : colours) {
    if (!colour.hasDefaultLab) continue;
    const auto middle = [&](uint32_t c) {
      return c < image.components.size()
                 ? static_cast<int32_t>(1u << (image.components[c].depth - 1))
                 : 0;
    };
    colour.lab = {100, 0, 170, middle(1), 200, middle(2), 0x00443530};
  }
}

/** Without a mapping, each column of the palette is a channel. */
void tJ2kFile::CompleteMappings(uint32_t componentCount) {
  const auto columns = static_cast<uint32_t>(palette.columns.size());
  J2kRequire(mappings.empty() || HasPalette(), kJ2kMappingWithoutPalette);
  if (HasPalette() && mappings.empty()) {
    for (uint32_t i = 0; i < columns; ++i) mappings.push_back({0, 1, static_cast<uint8_t>(i)});
  }
  for (const tMapping& mapping : mappings) {
    J2kRequire(
        mapping.component < componentCount && (!mapping.usesPalette || mapping.column < columns),
        kJ2kBadMapping);
  }
}

/** Gives the channels in their order: colours, then what covers them, then the rest. */
tJ2kVector<uint32_t> tJ2kFile::DescribeChannels(uint32_t channelCount) {
  tJ2kVector<uint32_t> order(&memory);
  tJ2kVector<bool> isTaken(channelCount, false, &memory);
  const auto take = [&](uint32_t channel, tJ2kChannel description) {
    if (channel >= channelCount || isTaken[channel]) return false;
    isTaken[channel] = true;
    order.push_back(channel);
    descriptions.push_back(description);
    return true;
  };
  const uint32_t colourCount = std::min(ColourCount(), channelCount);
  for (uint32_t k = 1; k <= colourCount; ++k) {
    uint32_t channel = k - 1;
    for (const tDefinition& d : definitions) {
      if (d.type == kJ2kColourChannel && d.association == k) {
        channel = d.channel;
        break;
      }
    }
    if (HasPalette()) {
      J2kRequire(channel < mappings.size(), kJ2kUndefinedChannel);
      J2kRequire(mappings[channel].usesPalette, kJ2kUnmappedColour);
    }
    take(channel, {kJ2kColourChannel, static_cast<uint16_t>(k)});
  }
  for (uint32_t association = 0; association <= colourCount; ++association) {
    for (const tDefinition& d : definitions) {
      if ((d.type == kJ2kOpacityChannel || d.type == kJ2kPremultipliedChannel) &&
          d.association == association) {
        take(d.channel, {d.type, d.association});
      }
    }
  }
  for (uint32_t channel = 0; channel < channelCount; ++channel) take(channel, {});
  return order;
}

/** Rows come one for each component, in the order in which the channels first show them. */
void tJ2kFile::ShowComponents(const tJ2kVector<uint32_t>& order, uint32_t componentCount) {
  tJ2kVector<bool> isShown(componentCount, false, &memory);
  const auto show = [&](uint32_t component) {
    if (component >= componentCount || isShown[component]) return;
    isShown[component] = true;
    channels.push_back(static_cast<uint16_t>(component));
  };
  for (const uint32_t channel : order) {
    show(HasPalette() ? (channel < mappings.size() ? mappings[channel].component : componentCount)
                      : channel);
  }
  for (uint32_t component = 0; component < componentCount; ++component) show(component);
}

/** The columns follow the channels that show them. */
void tJ2kFile::SortPalette(const tJ2kVector<uint32_t>& order) {
  tJ2kVector<uint8_t> from(&memory);
  for (const uint32_t channel : order) {
    if (channel >= mappings.size() || !mappings[channel].usesPalette) continue;
    const uint8_t column = mappings[channel].column;
    if (std::find(from.begin(), from.end(), column) == from.end()) from.push_back(column);
  }
  for (uint32_t column = 0; column < palette.columns.size(); ++column) {
    if (std::find(from.begin(), from.end(), column) == from.end()) {
      from.push_back(static_cast<uint8_t>(column));
    }
  }
  for (tMapping& mapping : mappings) {
    if (!mapping.usesPalette) continue;
    mapping.column =
        static_cast<uint8_t>(std::find(from.begin(), from.end(), mapping.column) - from.begin());
  }
  const auto sort = [&](auto* row) {
    tJ2kVector<std::remove_pointer_t<decltype(row)>> old(row, row + from.size(), &memory);
    for (std::size_t i = 0; i < from.size(); ++i) row[i] = old[from[i]];
  };
  sort(palette.columns.data());
  for (uint32_t entry = 0; entry < palette.entries; ++entry) {
    sort(palette.values.data() + entry * from.size());
  }
}
