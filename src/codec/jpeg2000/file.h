#pragma once

#include <array>

#include "codec/jpeg2000/image.h"
#include "codec/jpeg2000/jpeg2000_metadata.h"
#include "codec/jpeg2000/stream.h"

/** How the picture's colours are to be read. */
struct tJ2kColour {
  explicit tJ2kColour(tJ2kMemory& memory) : icc(&memory) {}

  int32_t space = kJ2kGrey;
  int8_t precedence = 0;
  uint8_t approximation = 0;
  tJ2kVector<uint8_t> icc;
  std::array<int32_t, 7> lab{};  // ranges and offsets of L, a and b, and the light
  bool hasDefaultLab = false;    // those that depend on depths are filled in with the picture
};

struct tJ2kPalette {
  explicit tJ2kPalette(tJ2kMemory& memory) : columns(&memory), values(&memory) {}

  uint32_t entries = 0;
  tJ2kVector<tJ2kPaletteColumn> columns;
  tJ2kVector<int32_t> values;  // entry by entry, a value for each column
};

/** What an ICC profile says about its own use. */
struct tJ2kIccUse {
  bool isRestricted;  // to what a simple viewer understands
  bool isPlain;       // grey, RGB or YCbCr
  uint32_t channels;
};
/** Throws when the profile cannot be used. */
tJ2kIccUse J2kAnalyseIcc(const tJ2kVector<uint8_t>& profile);

/** The file around the codestream, if there is one: colours, channels and notes. */
class tJ2kFile {
 public:
  struct tNote {
    uint32_t type;  // of its box
    tJ2kStretch contents;
    std::array<uint8_t, 16> id{};  // of a UUID box
  };
  struct tResolution {
    tJ2kFraction vertical{}, horizontal{};
  };
  struct tRequirements {
    uint64_t understand = 0, decode = 0;  // masks
    struct tFeature {
      uint16_t id;
      uint64_t mask;
    };
    tJ2kVector<tFeature> features;
  };

  explicit tJ2kFile(tJ2kMemory& memory);

  /** Reads the boxes in front of the codestream and returns where that begins. */
  uint32_t ReadUpToCodestream(tJ2kStream& stream);
  /** Notes may also stand behind the codestream; they are looked for when somebody asks. */
  void ReadTrailingNotes(tJ2kStream& stream);
  /** Brings colours, palette and definitions together with the components there are. */
  void ChooseChannels(const tJ2kImage& image);

  bool IsJp2() const { return isJp2; }
  bool HasPalette() const { return palette.entries > 0; }
  /** The component that each output channel shows, one for each component. */
  const tJ2kVector<uint16_t>& Channels() const { return channels; }
  const tJ2kVector<tJ2kChannel>& Descriptions() const { return descriptions; }
  const tJ2kPalette& Palette() const { return palette; }
  const tJ2kVector<tJ2kColour>& Colours() const { return colours; }
  const tJ2kColour& Colour() const { return colours[current]; }
  void SelectColour(uint32_t index);
  const tJ2kVector<tNote>& Notes() const { return notes; }
  const tResolution& Resolution(bool ofDisplay) const { return resolutions[ofDisplay]; }
  const tRequirements& Requirements() const { return requirements; }

 private:
  struct tBox;
  struct tMapping {
    uint16_t component;
    uint8_t usesPalette;
    uint8_t column;
  };
  struct tDefinition {
    uint16_t channel, type, association;
  };

  bool Detect(tJ2kStream& stream, uint32_t& position) const;
  tBox ReadBox(tJ2kStream& stream, uint32_t position) const;
  bool TakeNote(tJ2kStream& stream, const tBox& box);
  void ReadHeader(tJ2kStream& stream, const tBox& header);
  void ReadColour(tJ2kStream& stream, const tBox& box);
  void ReadPalette(tJ2kStream& stream, const tBox& box);
  void ReadResolution(tJ2kStream& stream, const tBox& box);
  void ReadRequirements(tJ2kStream& stream, const tBox& box);
  uint32_t ColourCount() const;
  void DropRepeatedDefinitions(uint32_t channelCount);
  void CompleteColours(const tJ2kImage& image);
  void CompleteMappings(uint32_t componentCount);
  tJ2kVector<uint32_t> DescribeChannels(uint32_t channelCount);
  void ShowComponents(const tJ2kVector<uint32_t>& order, uint32_t componentCount);
  void SortPalette(const tJ2kVector<uint32_t>& order);

  tJ2kMemory& memory;
  bool isJp2 = false;
  uint32_t trailing = 0;  // where the boxes behind the codestream begin, until they have been read
  tJ2kVector<tJ2kColour> colours;
  uint32_t current = 0;
  int32_t precedence = -1000;
  tJ2kPalette palette;
  tJ2kVector<tMapping> mappings;
  tJ2kVector<tDefinition> definitions;
  tJ2kVector<uint16_t> channels;
  tJ2kVector<tJ2kChannel> descriptions;
  std::array<tResolution, 2> resolutions;
  tRequirements requirements;
  tJ2kVector<tNote> notes;
};

/** The type of a box as a number: four letters, the first on top. */
constexpr uint32_t J2kBoxType(const char (&letters)[5]) {
  uint32_t type = 0;
  for (int i = 0; i < 4; ++i) type = type << 8 | static_cast<uint8_t>(letters[i]);
  return type;
}
