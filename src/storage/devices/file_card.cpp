#include "storage/devices/file_card.h"

#include <algorithm>

#include "kernel/host/plugs.h"
#include "kernel/host_wait.h"
#include "storage/devices/card_access.h"

namespace {
constexpr int64_t kCylinder = 64;
constexpr int64_t kMostSectors = UINT32_MAX / kCylinder * kCylinder;
}  // namespace

bool tFileCard::IsMediaPresent() {
  const auto status = host::FileStatus(path);
  return status && status->size > 0;
}

void tFileCard::StartMedia() {
  if (GetMediaId() != -1) return;  // it is running
  using tAccess = host::tFile::tAccess;
  file = host::tFile(path, tAccess::Write);
  isWriteProtected = !file.IsOpen();
  if (isWriteProtected) file = host::tFile(path, tAccess::Read);
  if (!file.IsOpen()) return;
  // Two instruments that write to one card would ruin it.
  if (!file.Lock()) {
    file.Close();
    return TellUnopened(path, "another unit uses it, so the card's slot is empty");
  }
  known = file.Status().value_or(host::tFileStatus());
  const int64_t cylinders = (known.size + kCylinder * kSectorSize - 1) / (kCylinder * kSectorSize);
  sectorCount = uint32_t(std::min(cylinders * kCylinder, kMostSectors));
  cards++;
}

bool tFileCard::IsAsKnown(const std::optional<host::tFileStatus>& status) const {
  return status && status->IsSameFile(known) && status->size == known.size &&
         status->changedNs == known.changedNs;
}

int32_t tFileCard::GetMediaId() {
  if (!IsAsKnown(host::FileStatus(path))) file.Close();
  return file.IsOpen() ? cards : -1;
}

bool tFileCard::ReadSectors(uint32_t first, int count, uint8_t* out) {
  if (!file.IsOpen() || !IsOnCard(first, count)) return false;
  ShowCardAccess(instance, kOneLineAccessIcon);
  const int64_t offset = int64_t(first) * kSectorSize;
  const int64_t bytes = int64_t(count) * kSectorSize;
  const int64_t inFile = std::clamp<int64_t>(known.size - offset, 0, bytes);
  std::fill(out + inFile, out + bytes, uint8_t(0));
  return inFile == 0 || ReadAside(file, offset, out, size_t(inFile)) == size_t(inFile);
}

/** Whoever writes here goes by what he has read of the card. After a write by somebody else that is
 *  out of date, so the file is looked at before each write and remembered right after it. */
int tFileCard::WriteSectors(uint32_t first, const uint8_t* data, int count) {
  if (isWriteProtected || !IsOnCard(first, count) || !IsAsKnown(file.Status())) return 0;
  ShowCardAccess(instance, kOneLineAccessIcon);
  tHostWait wait;
  const bool done = file.WriteAt(int64_t(first) * kSectorSize, data, size_t(count) * kSectorSize);
  known = file.Status().value_or(known);
  return done ? count : 0;
}

bool tFileCard::Sync() {
  tHostWait wait;
  return file.Sync();
}
