#pragma once

#include "codec/jpeg2000/memory.h"

/** The big-endian number in four bytes. */
inline uint32_t J2kNumber(const uint8_t* bytes) {
  return uint32_t{bytes[0]} << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
}

/** Where the compressed bytes come from. */
struct tJ2kSource {
  tJ2kReadFunction read = nullptr;
  void* argument = nullptr;

  uint32_t Read(void* destination, uint32_t offset, uint32_t length) const {
    return read ? read(destination, offset, length, argument) : 0;
  }
};

/** The input by absolute position, so that readers may jump. Unless it is direct it keeps what it
 *  has read, in pages, and asks the source for each byte once. */
class tJ2kStream {
 public:
  static constexpr uint32_t kPageSize = 10240;

  /** A page size of 0 makes the stream direct. */
  tJ2kStream(tJ2kMemory& memory, tJ2kSource source, uint32_t pageSize = kPageSize)
      : memory(memory), source(source), pageSize(pageSize) {}
  ~tJ2kStream();
  tJ2kStream(const tJ2kStream&) = delete;
  tJ2kStream& operator=(const tJ2kStream&) = delete;

  bool IsPaged() const { return pageSize != 0; }

  /** The count of bytes stored; fewer than asked for means that the data ends there. */
  uint32_t Read(uint32_t offset, uint32_t count, void* destination);
  /** -1 beyond the data. */
  int Peek(uint32_t offset) {
    return offset - nearStart < nearLength ? nearBytes[offset - nearStart] : PeekFar(offset);
  }

  // Big-endian; they end the work when the data is too short.
  uint8_t U8(uint32_t offset);
  uint16_t U16(uint32_t offset);
  uint32_t U32(uint32_t offset);

 private:
  struct tPage {
    uint8_t* bytes;
    uint32_t filled;
  };

  int PeekFar(uint32_t offset);
  tPage* Page(uint32_t index, uint32_t wanted);
  void Fill(uint32_t index);

  tJ2kMemory& memory;
  tJ2kSource source;
  uint32_t pageSize;
  tPage* pages = nullptr;
  uint32_t capacity = 0;
  uint32_t lastPage = 0;  // the one where the known data ends

  // The page that Peek looked at last.
  const uint8_t* nearBytes = nullptr;
  uint32_t nearStart = 0;
  uint32_t nearLength = 0;
};
