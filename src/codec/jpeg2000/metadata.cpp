#include <algorithm>
#include <cmath>

#include "codec/jpeg2000/decoder.h"

namespace {

constexpr std::array<uint8_t, 16> kGroundPlaceId = {0x33, 0xC7, 0xA4, 0xD2, 0xB8, 0x1D, 0x47, 0x23,
                                                    0xA0, 0xBA, 0xF1, 0xA3, 0xE0, 0x97, 0xAD, 0x38};

/** The frame of the queries: `results` must all be there. */
template <class tWork, class... tResults>
int32_t Query(tJ2kDecoder* decoder, tWork&& work, tResults*... results) {
  return J2kWith(decoder, [&](tJ2kDecoder& d) -> int32_t {
    if (!(results && ...)) return kJ2kNullArgument;
    return work(d);
  });
}

/** Reads a stretch of the file once, in steps, so that only what is there takes memory. */
int32_t Load(tJ2kDecoder& decoder, const tJ2kStretch& stretch, tJ2kBytes& bytes) {
  constexpr uint32_t kStep = 512;
  const auto handOut = [&](const tJ2kVector<uint8_t>& contents) -> int32_t {
    bytes = contents;
    const bool isWhole = stretch.length == tJ2kStretch::kToEnd || bytes.size() == stretch.length;
    return isWhole ? kJ2kOk : kJ2kShortMetadata;
  };
  for (const auto& known : decoder.loaded) {
    if (known.position == stretch.position) return handOut(known.bytes);
  }
  tJ2kVector<uint8_t> read(&decoder.memory);
  while (read.size() < stretch.length) {
    const auto before = static_cast<uint32_t>(read.size());
    const uint32_t step = std::min(kStep, stretch.length - before);
    read.resize(before + step);
    const uint32_t got =
        decoder.stream->Read(stretch.position + before, step, read.data() + before);
    read.resize(before + got);
    if (got < step) break;
  }
  decoder.loaded.push_back({stretch.position, std::move(read)});
  return handOut(decoder.loaded.back().bytes);
}

/** Calls `visit` for each note of a type, until it has the one it wants. */
template <class tVisit>
void ForNotes(tJ2kDecoder& decoder, uint32_t type, const std::array<uint8_t, 16>* id,
              tVisit&& visit) {
  decoder.file.ReadTrailingNotes(*decoder.stream);
  for (const tJ2kFile::tNote& note : decoder.file.Notes()) {
    if (note.type == type && (!id || note.id == *id) && !visit(note)) return;
  }
}

int32_t CountNotes(tJ2kDecoder* decoder, uint32_t type, uint32_t* count,
                   const std::array<uint8_t, 16>* id = nullptr) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        *count = 0;
        ForNotes(d, type, id, [&](const auto&) { return ++*count != 0; });
        return kJ2kOk;
      },
      count);
}

const tJ2kFile::tNote& FindNote(tJ2kDecoder& decoder, uint32_t type, uint32_t index,
                                const std::array<uint8_t, 16>* id = nullptr) {
  const tJ2kFile::tNote* found = nullptr;
  ForNotes(decoder, type, id, [&](const tJ2kFile::tNote& note) {
    if (index-- == 0) found = &note;
    return !found;
  });
  J2kRequire(found, kJ2kBadMetadataIndex);
  return *found;
}

int32_t GetNote(tJ2kDecoder* decoder, uint32_t type, uint32_t index, tJ2kBytes* contents,
                const std::array<uint8_t, 16>* id = nullptr) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) { return Load(d, FindNote(d, type, index, id).contents, *contents); },
      contents);
}

int64_t Rounded(const tJ2kFraction& f, int32_t unit) {
  constexpr struct {
    double factor;
    int exponent;
  } kUnits[] = {{254, -4}, {100, 0}, {1, 0}};
  if (f.denominator == 0) return 0;
  const double value = f.numerator * kUnits[unit].factor / f.denominator *
                       std::pow(10.0, f.exponent + kUnits[unit].exponent);
  return value < 9e18 ? std::llround(value) : INT64_MAX;
}

}  // namespace

int32_t J2kGetComponentCount(tJ2kDecoder* decoder, uint32_t* count) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        *count = static_cast<uint32_t>(d.image.components.size());
        return kJ2kOk;
      },
      count);
}

int32_t J2kGetPrecinctSize(tJ2kDecoder* decoder, int32_t component, int32_t tile,
                           int32_t resolution, uint32_t* width, uint32_t* height) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        const auto isBelow = [](int32_t index, std::size_t end) {
          return index >= 0 && static_cast<std::size_t>(index) < end;
        };
        J2kRequire(isBelow(component, d.image.components.size()), kJ2kBadComponent);
        J2kRequire(isBelow(tile, d.image.TileCount()), kJ2kBadTile);
        const tJ2kTileCoding coding = J2kCodingOfTile(d, static_cast<uint32_t>(tile));
        const tJ2kComponentCoding& own = coding.components[static_cast<uint32_t>(component)];
        J2kRequire(isBelow(resolution, own.levels + 1u), kJ2kBadResolution);
        const uint32_t exponents = own.precincts[static_cast<uint32_t>(resolution)];
        *width = exponents & 0x0F;
        *height = exponents >> 4;
        return kJ2kOk;
      },
      width, height);
}

int32_t J2kGetResolution(tJ2kDecoder* decoder, int32_t selector, int32_t unit,
                         tJ2kResolutionInfo* resolution) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        J2kRequire(selector == 0 || selector == 1, kJ2kBadSelector);
        J2kRequire(unit >= kJ2kPerInch && unit <= kJ2kPerMetre, kJ2kBadUnit);
        const auto& [vertical, horizontal] = d.file.Resolution(selector == 1);
        *resolution = {vertical, horizontal, Rounded(vertical, unit), Rounded(horizontal, unit)};
        return kJ2kOk;
      },
      resolution);
}

int32_t J2kHasReaderRequirement(tJ2kDecoder* decoder, uint16_t feature, bool* isRequired) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        const tJ2kFile::tRequirements& all = d.file.Requirements();
        *isRequired = std::any_of(all.features.begin(), all.features.end(), [&](const auto& f) {
          return f.id == feature && (f.mask & (all.understand | all.decode));
        });
        return kJ2kOk;
      },
      isRequired);
}

int32_t J2kGetCommentCount(tJ2kDecoder* decoder, uint32_t* count) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        *count = static_cast<uint32_t>(d.image.comments.size());
        return kJ2kOk;
      },
      count);
}

int32_t J2kGetComment(tJ2kDecoder* decoder, uint32_t index, uint16_t* registration,
                      tJ2kBytes* text) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        J2kRequire(index < d.image.comments.size(), kJ2kBadMetadataIndex);
        const tJ2kStretch& comment = d.image.comments[index];
        *registration = d.stream->U16(comment.position);
        *text = {};
        if (comment.length <= 2) return int32_t{kJ2kOk};
        return Load(d, {comment.position + 2, comment.length - 2}, *text);
      },
      registration, text);
}

int32_t J2kGetXmlBoxCount(tJ2kDecoder* decoder, uint32_t* count) {
  return CountNotes(decoder, J2kBoxType("xml "), count);
}
int32_t J2kGetXmlBox(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* contents) {
  return GetNote(decoder, J2kBoxType("xml "), index, contents);
}
int32_t J2kGetIprBoxCount(tJ2kDecoder* decoder, uint32_t* count) {
  return CountNotes(decoder, J2kBoxType("jp2i"), count);
}
int32_t J2kGetIprBox(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* contents) {
  return GetNote(decoder, J2kBoxType("jp2i"), index, contents);
}
int32_t J2kGetUuidBoxCount(tJ2kDecoder* decoder, uint32_t* count) {
  return CountNotes(decoder, J2kBoxType("uuid"), count);
}
int32_t J2kGetUuidBoxId(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* id) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        *id = FindNote(d, J2kBoxType("uuid"), index).id;
        return kJ2kOk;
      },
      id);
}
int32_t J2kGetUuidBoxData(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* contents) {
  return GetNote(decoder, J2kBoxType("uuid"), index, contents);
}
int32_t J2kCountKnownUuidBoxes(tJ2kDecoder* decoder, uint32_t* count) {
  return CountNotes(decoder, J2kBoxType("uuid"), count, &kGroundPlaceId);
}
int32_t J2kGetKnownUuidBox(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* contents) {
  return GetNote(decoder, J2kBoxType("uuid"), index, contents, &kGroundPlaceId);
}

int32_t J2kGetUuidInfoCount(tJ2kDecoder* decoder, uint32_t* count) {
  return CountNotes(decoder, J2kBoxType("uinf"), count);
}

int32_t J2kGetUuidInfo(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* ids, tJ2kBytes* url) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        *ids = *url = {};
        tJ2kBytes all;
        const int32_t result = Load(d, FindNote(d, J2kBoxType("uinf"), index).contents, all);
        while (all.size() >= 8) {
          const std::size_t length = std::min<std::size_t>(J2kNumber(all.data()), all.size());
          const uint32_t type = J2kNumber(&all[4]);
          J2kRequire(length >= 8, kJ2kBadSegment);
          const tJ2kBytes contents = all.subspan(8, length - 8);
          if (type == J2kBoxType("ulst") && contents.size() >= 2) {
            const std::size_t count = std::size_t{contents[0]} << 8 | contents[1];
            *ids = contents.subspan(2, std::min(16 * count, (contents.size() - 2) / 16 * 16));
          }
          // Its text stands behind a version and flags.
          if (type == J2kBoxType("url ") && contents.size() >= 4) *url = contents.subspan(4);
          all = all.subspan(length);
        }
        return result;
      },
      ids, url);
}

int32_t J2kGetColourSpecs(tJ2kDecoder* decoder, std::span<tJ2kColourSpec> specs, uint32_t* count) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        const auto& colours = d.file.Colours();
        *count = static_cast<uint32_t>(colours.size());
        for (std::size_t i = 0; i < std::min(colours.size(), specs.size()); ++i) {
          specs[i] = {colours[i].space + d.file.HasPalette(), colours[i].precedence,
                      colours[i].approximation};
        }
        return kJ2kOk;
      },
      count);
}

int32_t J2kSelectColourSpec(tJ2kDecoder* decoder, uint32_t index) {
  return Query(decoder, [&](tJ2kDecoder& d) {
    d.file.SelectColour(index);
    d.file.ChooseChannels(d.image);
    return kJ2kOk;
  });
}

int32_t J2kGetIccProfile(tJ2kDecoder* decoder, tJ2kBytes* profile) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        J2kRequire(d.file.Colour().space == kJ2kIcc, kJ2kWrongColourSpace);
        *profile = d.file.Colour().icc;
        return kJ2kOk;
      },
      profile);
}

int32_t J2kCheckIccProfile(tJ2kDecoder* decoder, bool* isUsable) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        J2kRequire(d.file.Colour().space == kJ2kIcc, kJ2kWrongColourSpace);
        const tJ2kIccUse use = J2kAnalyseIcc(d.file.Colour().icc);
        *isUsable = use.isRestricted || use.isPlain;
        return kJ2kOk;
      },
      isUsable);
}

int32_t J2kGetLabParameters(tJ2kDecoder* decoder, std::span<const int32_t>* parameters) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        J2kRequire(d.file.Colour().space == kJ2kLab, kJ2kWrongColourSpace);
        *parameters = d.file.Colour().lab;
        return kJ2kOk;
      },
      parameters);
}

int32_t J2kGetPalette(tJ2kDecoder* decoder, tJ2kPaletteView* palette) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        const tJ2kPalette& from = d.file.Palette();
        *palette = {from.entries, from.columns, from.values};
        return kJ2kOk;
      },
      palette);
}

int32_t J2kGetChannelMap(tJ2kDecoder* decoder, std::span<const tJ2kChannel>* channels) {
  return Query(
      decoder,
      [&](tJ2kDecoder& d) {
        *channels = d.file.Descriptions();
        return kJ2kOk;
      },
      channels);
}
