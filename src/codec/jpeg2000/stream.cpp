#include "codec/jpeg2000/stream.h"

#include <algorithm>
#include <cstring>

#include "codec/jpeg2000/failure.h"

tJ2kStream::~tJ2kStream() {
  for (uint32_t i = 0; i < capacity; ++i) {
    void* bytes = pages[i].bytes;
    memory.Free(bytes);
  }
  void* table = pages;
  memory.Free(table);
}

void tJ2kStream::Fill(uint32_t index) {
  tPage& page = pages[index];
  if (page.filled == pageSize) return;
  const bool fresh = !page.bytes;
  if (fresh) {
    page.bytes = static_cast<uint8_t*>(memory.Allocate(pageSize));
    J2kRequire(page.bytes, kJ2kNoMemory);
  }
  const uint32_t missing = pageSize - page.filled;
  page.filled += std::min(
      missing, source.Read(page.bytes + page.filled, index * pageSize + page.filled, missing));
  if (page.filled) {
    lastPage = std::max(lastPage, index);
  } else if (fresh) {
    void* bytes = page.bytes;
    memory.Free(bytes);
    page.bytes = nullptr;
  }
}

tJ2kStream::tPage* tJ2kStream::Page(uint32_t index, uint32_t wanted) {
  if (index > lastPage && lastPage < capacity && pages[lastPage].bytes) {
    // Data that ended inside an earlier page may have grown since; if not, there is none here.
    Fill(lastPage);
    if (pages[lastPage].filled < pageSize) return nullptr;
  }
  if (index >= capacity) {
    const uint32_t wider = index ? (index / 32 + 1) * 32 : 1;
    void* table = memory.Grow(pages, capacity * sizeof(tPage), wider * sizeof(tPage));
    J2kRequire(table, kJ2kNoMemory);
    pages = static_cast<tPage*>(table);
    capacity = wider;
  }
  if (pages[index].filled < wanted) Fill(index);
  return &pages[index];
}

uint32_t tJ2kStream::Read(uint32_t offset, uint32_t count, void* destination) {
  if (!IsPaged()) return std::min(count, source.Read(destination, offset, count));
  auto* to = static_cast<uint8_t*>(destination);
  uint32_t left = count;
  while (left) {
    const uint32_t start = offset % pageSize;
    const uint32_t part = std::min(pageSize - start, left);
    const tPage* page = Page(offset / pageSize, start + part);
    if (!page || page->filled <= start) break;
    const uint32_t got = std::min(part, page->filled - start);
    std::memcpy(to, page->bytes + start, got);
    to += got;
    left -= got;
    if (got < part || offset + got < offset) break;
    offset += got;
  }
  return count - left;
}

int tJ2kStream::PeekFar(uint32_t offset) {
  if (!IsPaged()) {
    uint8_t byte;
    return source.Read(&byte, offset, 1) ? byte : -1;
  }
  const tPage* page = Page(offset / pageSize, offset % pageSize + 1);
  if (!page || page->filled <= offset % pageSize) return -1;
  nearBytes = page->bytes;
  nearStart = offset - offset % pageSize;
  nearLength = page->filled;
  return nearBytes[offset % pageSize];
}

uint8_t tJ2kStream::U8(uint32_t offset) {
  const int byte = Peek(offset);
  J2kRequire(byte >= 0, kJ2kShortRead);
  return static_cast<uint8_t>(byte);
}

uint16_t tJ2kStream::U16(uint32_t offset) {
  uint8_t bytes[2];
  J2kRequire(Read(offset, 2, bytes) == 2, kJ2kShortRead);
  return static_cast<uint16_t>(bytes[0] << 8 | bytes[1]);
}

uint32_t tJ2kStream::U32(uint32_t offset) {
  uint8_t bytes[4];
  J2kRequire(Read(offset, 4, bytes) == 4, kJ2kShortRead);
  return J2kNumber(bytes);
}
