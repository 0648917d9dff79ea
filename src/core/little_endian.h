#pragma once

#include <bit>
#include <cstdint>
#include <cstring>

/** Numbers as they lie on disks, cards, wires and in settings records: lowest byte first. T is an
 *  integer, float or double. */
static_assert(std::endian::native == std::endian::little);

template <class T>
T LoadLittle(const std::uint8_t* bytes) {
  T value;
  std::memcpy(&value, bytes, sizeof value);
  return value;
}

template <class T>
void StoreLittle(std::uint8_t* bytes, T value) {
  std::memcpy(bytes, &value, sizeof value);
}
