#include "storage/datastore/ds_object.h"

#include <cstring>

#include "core/checksum.h"
#include "core/kernel_lock.h"
#include "core/little_endian.h"
#include "core/trace.h"

namespace {

constexpr std::uint8_t kSignal = 'Z';

/** Of an object's header and payload. */
std::uint16_t Checksum(std::span<const std::uint8_t> bytes) {
  return static_cast<std::uint16_t>(~ByteSum16(bytes));
}

const char* FindFault(std::span<const std::uint8_t> bytes) {
  if (bytes.size() < tDSObject::kFrame || bytes[0] != kSignal) return "Signal";
  if (bytes[1] >= kDSTypes) return "Object";
  const std::size_t length = LoadLittle<std::uint16_t>(&bytes[2]);
  if (length > tDSObject::kLongestPayload || length + tDSObject::kFrame > bytes.size()) {
    return "object size";
  }
  const std::size_t summed = length + tDSObject::kHeader;
  if (LoadLittle<std::uint16_t>(&bytes[summed]) != Checksum(bytes.first(summed))) {
    return "object checksum";
  }
  return nullptr;
}

}  // namespace

std::optional<tDSObject> ReadObject(std::span<const std::uint8_t> flash, int address) {
  if (address < 0 || address >= static_cast<int>(flash.size())) return std::nullopt;
  const auto bytes = flash.subspan(address);
  if (const char* fault = FindFault(bytes)) {
    DbgPrintf("DS: Invalid %s", fault);
    return std::nullopt;
  }
  return tDSObject{address, static_cast<tDSType>(bytes[1]), LoadLittle<std::uint16_t>(&bytes[2])};
}

std::optional<tDSObject> FindObject(std::span<const std::uint8_t> flash, int from, int end) {
  while (from < end) {
    KernelSafePoint();
    const void* signal = std::memchr(&flash[from], kSignal, end - from);
    if (!signal) break;
    const auto address = static_cast<int>(static_cast<const std::uint8_t*>(signal) - flash.data());
    if (const auto object = ReadObject(flash, address)) return object;
    from = address + 1;
  }
  return std::nullopt;
}

int FrameObject(std::uint8_t* bytes, tDSType type, int length) {
  bytes[0] = kSignal;
  bytes[1] = static_cast<std::uint8_t>(type);
  StoreLittle(bytes + 2, static_cast<std::uint16_t>(length));
  const int summed = length + tDSObject::kHeader;
  StoreLittle(bytes + summed, Checksum({bytes, static_cast<std::size_t>(summed)}));
  return length + tDSObject::kFrame;
}
