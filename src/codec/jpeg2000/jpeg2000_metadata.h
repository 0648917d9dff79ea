#pragma once

#include <span>

#include "codec/jpeg2000/jpeg2000.h"

/** What a JPEG 2000 file says beside its picture. Everything that is pointed to belongs to the
 *  decoder and holds until it is closed. An index out of range gives kJ2kBadMetadataIndex; contents
 *  that the file holds only in part are handed out with kJ2kShortMetadata. */

using tJ2kBytes = std::span<const uint8_t>;

int32_t J2kGetComponentCount(tJ2kDecoder* decoder, uint32_t* count);
/** The exponents of the precinct size. */
int32_t J2kGetPrecinctSize(tJ2kDecoder* decoder, int32_t component, int32_t tile,
                           int32_t resolution, uint32_t* width, uint32_t* height);

struct tJ2kFraction {
  uint16_t numerator, denominator;
  int8_t exponent;  // of ten
};
enum tJ2kResolutionUnit : int32_t { kJ2kPerInch = 0, kJ2kPerHundredMetres = 1, kJ2kPerMetre = 2 };
struct tJ2kResolutionInfo {
  tJ2kFraction vertical, horizontal;           // samples for each metre
  int64_t verticalRounded, horizontalRounded;  // in the wanted unit; 0 when the file doesn't say
};
/** Selector 0 is the resolution of capture, 1 that of display. */
int32_t J2kGetResolution(tJ2kDecoder* decoder, int32_t selector, int32_t unit,
                         tJ2kResolutionInfo* resolution);

/** Whether a reader must know this feature to understand or to decode the file. */
int32_t J2kHasReaderRequirement(tJ2kDecoder* decoder, uint16_t feature, bool* isRequired);

int32_t J2kGetCommentCount(tJ2kDecoder* decoder, uint32_t* count);
/** A registration of 1 means Latin text, 0 any bytes. */
int32_t J2kGetComment(tJ2kDecoder* decoder, uint32_t index, uint16_t* registration,
                      tJ2kBytes* text);
int32_t J2kGetXmlBoxCount(tJ2kDecoder* decoder, uint32_t* count);
int32_t J2kGetXmlBox(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* contents);
/** Intellectual property rights. */
int32_t J2kGetIprBoxCount(tJ2kDecoder* decoder, uint32_t* count);
int32_t J2kGetIprBox(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* contents);
int32_t J2kGetUuidBoxCount(tJ2kDecoder* decoder, uint32_t* count);
int32_t J2kGetUuidBoxId(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* id);
int32_t J2kGetUuidBoxData(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* contents);
int32_t J2kGetUuidInfoCount(tJ2kDecoder* decoder, uint32_t* count);
/** `ids` are of 16 bytes each. */
int32_t J2kGetUuidInfo(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* ids, tJ2kBytes* url);
/** The UUID boxes that carry the place of a map on the ground. */
int32_t J2kCountKnownUuidBoxes(tJ2kDecoder* decoder, uint32_t* count);
int32_t J2kGetKnownUuidBox(tJ2kDecoder* decoder, uint32_t index, tJ2kBytes* contents);

struct tJ2kColourSpec {
  int32_t space;  // tJ2kColourSpace, plus 1 with a palette
  int32_t precedence;
  int32_t approximation;
};
/** Stores as many as there is room for; `count` tells how many there are. */
int32_t J2kGetColourSpecs(tJ2kDecoder* decoder, std::span<tJ2kColourSpec> specs, uint32_t* count);
int32_t J2kSelectColourSpec(tJ2kDecoder* decoder, uint32_t index);
int32_t J2kGetIccProfile(tJ2kDecoder* decoder, tJ2kBytes* profile);
int32_t J2kCheckIccProfile(tJ2kDecoder* decoder, bool* isUsable);
/** Range and offset of L, a and b, then the illuminant. */
int32_t J2kGetLabParameters(tJ2kDecoder* decoder, std::span<const int32_t>* parameters);

struct tJ2kPaletteColumn {
  uint8_t depth;
  bool isSigned;
};
struct tJ2kPaletteView {
  uint32_t entries = 0;
  std::span<const tJ2kPaletteColumn> columns;  // in the order of the output channels
  std::span<const int32_t> values;             // entry by entry
};
/** Pictures with a palette are decoded to its entry numbers. */
int32_t J2kGetPalette(tJ2kDecoder* decoder, tJ2kPaletteView* palette);

enum tJ2kChannelType : uint16_t {
  kJ2kColourChannel = 0,
  kJ2kOpacityChannel = 1,
  kJ2kPremultipliedChannel = 2,
  kJ2kUnspecifiedChannel = 0xFFFF,
};
struct tJ2kChannel {
  uint16_t type = kJ2kUnspecifiedChannel;
  uint16_t association = 0;  // the colour it belongs to, from 1 on; 0 is the whole image
};
int32_t J2kGetChannelMap(tJ2kDecoder* decoder, std::span<const tJ2kChannel>* channels);
