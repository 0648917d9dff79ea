#pragma once

#include <optional>

#include "codec/jpeg2000/failure.h"
#include "codec/jpeg2000/file.h"
#include "codec/jpeg2000/headers.h"

/** How the picture is made smaller or larger on its way out; one of the factors is 1. */
struct tJ2kScale {
  uint32_t reduction = 1;
  uint32_t enlargement = 1;

  /** From a component's own grid to that of the output. */
  uint32_t Edge(uint32_t edge) const {
    return static_cast<uint32_t>(
        std::min<uint64_t>(uint64_t{CeilDivide(edge, reduction)} * enlargement, 0xFFFFFFFF));
  }
  tJ2kRect Area(const tJ2kRect& area) const {
    return {Edge(area.x0), Edge(area.y0), Edge(area.x1), Edge(area.y1)};
  }
};

/** What the caller has set. */
struct tJ2kOptions {
  tJ2kScale scale;
  bool force32Bit = false;
  bool otherByteOrder = false;
  bool expandBilevel = false;
  bool noComponentTransform = false;
  tJ2kRowFunction row = nullptr;
  void* rowArgument = nullptr;
  tJ2kAbort abort;
};

struct tJ2kDecoder {
  static constexpr uint32_t kOpen = 67890;

  tJ2kDecoder(const tJ2kMemory& memory, tJ2kSource source)
      : memory(memory),
        source(source),
        image(this->memory),
        file(this->memory),
        tileParts(&this->memory),
        packedHeaders(&this->memory),
        loaded(&this->memory) {
    stream.emplace(this->memory, source);
  }

  uint32_t open = kOpen;
  tJ2kMemory memory;
  tJ2kSource source;
  std::optional<tJ2kStream> stream;
  tJ2kImage image;
  tJ2kFile file;
  tJ2kOptions options;

  // All tile-parts, tile by tile, found when the first tile is wanted.
  tJ2kVector<tJ2kTilePart> tileParts;
  // The packet headers of the main header, a stretch of them for each tile-part.
  tJ2kVector<tJ2kVector<uint8_t>> packedHeaders;
  bool hasTileParts = false;  // for good: they need not be looked for again

  /** Contents of notes that somebody has asked for. */
  struct tLoaded {
    uint32_t position;
    tJ2kVector<uint8_t> bytes;
  };
  tJ2kVector<tLoaded> loaded;
};

/** The frame of every public function: checks the handle and turns a failure into its result. */
template <class tWork>
int32_t J2kWith(tJ2kDecoder* decoder, tWork&& work) {
  if (!decoder || decoder->open != tJ2kDecoder::kOpen) return kJ2kBadHandle;
  try {
    return work(*decoder);
  } catch (const tJ2kFailure& failure) {
    return failure.result;
  }
}

/** The coding of a tile as its first tile-part has left it. */
tJ2kTileCoding J2kCodingOfTile(tJ2kDecoder& decoder, uint32_t tile);
