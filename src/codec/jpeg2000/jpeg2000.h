#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>

/** Decodes JPEG 2000 codestreams, bare or inside a JP2 file, into rows of samples.
 *
 *  The caller supplies the input and takes the rows through plain functions, so the decoder needs
 *  nothing but memory and runs anywhere. It keeps no state of its own between handles: any number
 *  of them may live side by side, each used by one task at a time. Nothing throws; every function
 *  answers with a tJ2kResult. */
struct tJ2kDecoder;

enum tJ2kResult : int32_t {
  kJ2kOk = 0,
  kJ2kShortMetadata = 10,  // metadata handed out, but shorter than recorded
  kJ2kNoMemory = -1,
  kJ2kShortRead = -2,  // fewer bytes than needed could be read
  kJ2kBadHandle = -4,
  kJ2kNullArgument = -5,
  kJ2kBadComponentCount = -6,
  kJ2kBadComponent = -7,
  kJ2kBadValue = -8,
  kJ2kUnknownParameter = -9,
  kJ2kMixedDepths = -12,  // under the component transform
  kJ2kBadOrigin = -13,    // the image starts outside the first tile
  kJ2kWrongColourSpace = -14,
  kJ2kMixedSubsampling = -15,  // under the component transform
  kJ2kBadTile = -16,
  kJ2kBadResolution = -17,
  kJ2kBadSegment = -19,  // a malformed or misplaced marker segment or box
  kJ2kReadOnlyParameter = -22,
  kJ2kUnavailableParameter = -26,
  kJ2kNoReadFunction = -30,
  kJ2kUnsupported = -35,
  kJ2kScaledAway = -40,  // the scaling factor leaves nothing of the image, or is above 32
  kJ2kBadUnit = -42,
  kJ2kBadSelector = -43,
  kJ2kDataEnded = -50,  // inside a segment, box or packet header, or the header is invalid
  kJ2kAborted = -51,
  kJ2kBadMetadataIndex = -54,
  kJ2kBadColourIndex = -55,
  kJ2kBadIccProfile = -56,
  kJ2kMappingWithoutPalette = -59,
  kJ2kBadMapping = -61,
  kJ2kUnmappedColour = -62,
  kJ2kUndefinedChannel = -63,
  kJ2kEmptyWindow = -67,
  kJ2kInconsistent = -100,
  kJ2kBadResolutionBox = -999,
};

/** "Channel" counts output channels, which a JP2 file may order differently from the components
 *  of its codestream. Where nothing is said, a parameter can only be read. */
enum tJ2kParameter : int32_t {
  kJ2kWidth = 1,  // of a channel, after scaling
  kJ2kHeight = 2,
  kJ2kComponentCount = 3,
  kJ2kDepth = 4,  // of a channel, in bits
  kJ2kSigned = 5,
  kJ2kTileWidth = 6,
  kJ2kTileHeight = 7,
  kJ2kTileCount = 8,
  kJ2kIsJp2 = 9,
  kJ2kXsiz = 10,
  kJ2kYsiz = 11,
  kJ2kXOsiz = 12,
  kJ2kYOsiz = 13,
  kJ2kXTOsiz = 14,
  kJ2kYTOsiz = 15,
  kJ2kForce32Bit = 16,     // settable: 32-bit samples for every reversible tile
  kJ2kColourSpace = 20,    // tJ2kColourSpace, plus 1 with a palette
  kJ2kByteOrder = 21,      // settable: 0 the host's, 1 the other one
  kJ2kReduction = 23,      // only settable: a power of two
  kJ2kEnlargement = 24,    // only settable: a power of two up to 32
  kJ2kPagedInput = 25,     // only settable: 1 keeps what was read, 0 reads anew each time
  kJ2kExpandBilevel = 26,  // settable: 1-bit components as 0 and 255
  kJ2kRowFunction = 50,    // settable, like the next three
  kJ2kRowArgument = 51,
  kJ2kAbortFunction = 52,
  kJ2kAbortArgument = 53,
  kJ2kPacketMarkers = 60,  // of a tile: bit 0 SOP, bit 1 EPH
  kJ2kProgression = 61,
  kJ2kLayers = 62,
  kJ2kGuardBits = 70,  // of a tile and channel, like the rest
  kJ2kReversible = 71,
  kJ2kLevels = 72,
  kJ2kBlockWidth = 73,
  kJ2kBlockHeight = 74,
  kJ2kBlockStyle = 75,
};

enum tJ2kColourSpace : int32_t {
  kJ2kGrey = 10,
  kJ2kSrgb = 20,
  kJ2kSycc = 30,
  kJ2kIcc = 40,
  kJ2kCmyk = 50,
  kJ2kLab = 60,
};

using tJ2kAllocateFunction = void* (*)(std::size_t size, void* argument);
using tJ2kFreeFunction = int32_t (*)(void* block, void* argument);
/** Stores up to `length` bytes from `offset` on and returns their count; fewer means the end. */
using tJ2kReadFunction = uint32_t (*)(void* destination, uint32_t offset, uint32_t length,
                                      void* argument);
/** Takes `count` samples of one channel: 1 byte each up to 8 bits, 2 up to 16, else 4. Row and
 *  column count from the corner of the wanted window. Anything but 0 ends the decoding. */
using tJ2kRowFunction = int32_t (*)(const void* samples, int32_t channel, int32_t row,
                                    int32_t column, int32_t count, void* argument);
/** Asked before each row and each code-block, so that it is never long until the next time.
 *  Anything but 0 ends the decoding. */
using tJ2kAbortFunction = int32_t (*)(void* argument);

/** What a parameter holds: a number, an address or a function, as its code tells. */
union tJ2kValue {
  int64_t number;
  void* pointer;
  tJ2kRowFunction row;
  tJ2kAbortFunction abort;

  constexpr tJ2kValue() : number(0) {}
  constexpr tJ2kValue(std::integral auto value) : number(value) {}
  constexpr tJ2kValue(tJ2kColourSpace value) : number(value) {}
  constexpr tJ2kValue(void* value) : pointer(value) {}
  constexpr tJ2kValue(tJ2kRowFunction value) : row(value) {}
  constexpr tJ2kValue(tJ2kAbortFunction value) : abort(value) {}
};

struct tJ2kCallbacks {
  tJ2kAllocateFunction allocate = nullptr;  // null: the process heap
  void* allocateArgument = nullptr;
  tJ2kFreeFunction free = nullptr;  // null: the process heap
  void* freeArgument = nullptr;
  tJ2kReadFunction read = nullptr;
  void* readArgument = nullptr;
};

/** Reads everything up to the first tile. On failure *decoder is null. */
int32_t J2kCreate(tJ2kDecoder** decoder, const tJ2kCallbacks& callbacks);
int32_t J2kClose(tJ2kDecoder* decoder);

int32_t J2kSetParameter(tJ2kDecoder* decoder, int32_t code, tJ2kValue value);
int32_t J2kGetParameter(tJ2kDecoder* decoder, int32_t code, tJ2kValue* value, int32_t tile = 0,
                        int32_t channel = 0);

/** Hands the whole image to the row function. A picture whose data is cut short is delivered as
 *  far as it goes, and the result tells that it is not whole. */
int32_t J2kDecode(tJ2kDecoder* decoder);
/** The part [x0, x1) x [y0, y1) of it, in output coordinates of channel 0. Only what the window
 *  touches is decoded. */
int32_t J2kDecodeRegion(tJ2kDecoder* decoder, uint32_t x0, uint32_t x1, uint32_t y0, uint32_t y1);

/** Hands out the components as they are stored, without the transform to red, green and blue. */
int32_t J2kDisableComponentTransform(tJ2kDecoder* decoder);

int32_t J2kGetVersion(int32_t* major, int32_t* minor, const char** text, uint8_t* flag);
