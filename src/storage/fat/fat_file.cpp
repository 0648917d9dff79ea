#include "storage/fat/fat_file.h"

#include <algorithm>
#include <cstring>

#include "storage/fat/fat_files.h"

namespace {

constexpr uint32_t kSector = 512;

/** Walks over `count` bytes from byte `offset` of a run of sectors: `whole` gets the full sectors
 * in one piece, `part` what is at the edges. */
template <typename tWhole, typename tPart>
bool ForSectors(uint32_t sector, uint32_t offset, uint32_t count, tWhole whole, tPart part) {
  sector += offset / kSector;
  offset %= kSector;
  for (uint32_t done = 0; done < count;) {
    const uint32_t left = count - done;
    if (offset == 0 && left >= kSector) {
      if (!whole(sector, left / kSector, done)) return false;
      sector += left / kSector;
      done += left / kSector * kSector;
    } else {
      const uint32_t length = std::min(left, kSector - offset);
      if (!part(sector, offset, length, done)) return false;
      sector++;
      offset = 0;
      done += length;
    }
  }
  return true;
}

bool ReadBytes(tFatSectors& sectors, uint32_t sector, uint32_t offset, uint32_t count,
               uint8_t* out) {
  tFatSectors::tSector edge;
  return ForSectors(
      sector, offset, count,
      [&](uint32_t first, uint32_t sectorCount, uint32_t done) {
        return sectors.Read(first, sectorCount, out + done);
      },
      [&](uint32_t at, uint32_t from, uint32_t length, uint32_t done) {
        if (!sectors.Read(at, 1, edge.data())) return false;
        std::memcpy(out + done, &edge[from], length);
        return true;
      });
}

bool WriteBytes(tFatSectors& sectors, uint32_t sector, uint32_t offset, uint32_t count,
                const uint8_t* data) {
  tFatSectors::tSector edge;
  return ForSectors(
      sector, offset, count,
      [&](uint32_t first, uint32_t sectorCount, uint32_t done) {
        return sectors.Write(first, sectorCount, data + done);
      },
      [&](uint32_t at, uint32_t from, uint32_t length, uint32_t done) {
        if (!sectors.Read(at, 1, edge.data())) return false;
        std::memcpy(&edge[from], data + done, length);
        return sectors.Write(at, 1, edge.data());
      });
}

uint32_t ClustersFor(uint32_t bytes, uint32_t clusterBytes) {
  return bytes / clusterBytes + (bytes % clusterBytes != 0);
}

}  // namespace

tFatError tFatFile::Read(uint8_t* out, uint32_t count, uint32_t& done) {
  tFatDrive& drive = *node->drive;
  const uint32_t clusterBytes = drive.Layout().ClusterBytes();
  const uint32_t from = std::min(position, Size());
  count = std::min(count, Size() - from);
  for (done = 0; done < count;) {
    const uint32_t at = from + done;
    const uint32_t inCluster = at % clusterBytes;
    const auto run = node->chain.Find(drive.Table(), at / clusterBytes,
                                      ClustersFor(inCluster + (count - done), clusterBytes));
    if (!run || run->count == 0) return kFatNoSpace;  // the chain is shorter than the file
    const uint32_t length = std::min(count - done, run->count * clusterBytes - inCluster);
    if (!ReadBytes(drive.Sectors(), drive.Layout().ClusterSector(run->first), inCluster, length,
                   out + done))
      return kFatNoSpace;
    done += length;
  }
  position = from + done;
  return kFatOk;
}

tFatError tFatFile::Extend(uint32_t clusters) {
  tFatTable& table = node->drive->Table();
  const auto last = node->chain.Last(table);
  if (!last) return kFatNoSpace;
  const auto run = table.Allocate(*last, clusters);
  if (!run || run->count == 0) return kFatNoSpace;
  node->chain.Append(*run);
  if (*last == 0) node->record.SetFirstCluster(run->first);
  return kFatOk;
}

tFatError tFatFile::Write(const uint8_t* data, uint32_t count) {
  const tFatError error = WriteAll(data, count);
  if (error) hasSpareClusters = true;
  return error;
}

tFatError tFatFile::WriteAll(const uint8_t* data, uint32_t count) {
  tFatDrive& drive = *node->drive;
  const uint32_t clusterBytes = drive.Layout().ClusterBytes();
  const uint32_t from = flags & kFatAppend ? Size() : std::min(position, Size());
  if (count > UINT32_MAX - from) return kFatNoSpace;
  for (uint32_t done = 0; done < count;) {
    const uint32_t at = from + done;
    const uint32_t inCluster = at % clusterBytes;
    const uint32_t wanted = ClustersFor(inCluster + (count - done), clusterBytes);
    const auto run = node->chain.Find(drive.Table(), at / clusterBytes, wanted);
    if (!run) return kFatNoSpace;
    if (run->count == 0) {
      if (const tFatError error = Extend(wanted)) return error;
      continue;
    }
    const uint32_t length = std::min(count - done, run->count * clusterBytes - inCluster);
    if (!WriteBytes(drive.Sectors(), drive.Layout().ClusterSector(run->first), inCluster, length,
                    data + done))
      return kFatNoSpace;
    done += length;
  }
  position = from + count;
  if (position > Size()) {
    node->record.SetSize(position);
    isChanged = true;
  }
  return kFatOk;
}

bool tFatFile::KeepClustersFor(uint32_t size) {
  tFatTable& table = node->drive->Table();
  const uint32_t kept = ClustersFor(size, node->drive->Layout().ClusterBytes());
  const auto firstSpare = node->chain.Find(table, kept);
  if (!firstSpare) return false;
  if (firstSpare->count == 0) return true;
  const auto newLast = kept ? node->chain.Find(table, kept - 1) : tClusterRun{};
  if (!table.FreeChain(firstSpare->first, newLast->first)) return false;
  node->chain.Cut(kept);
  if (kept == 0) node->record.SetFirstCluster(0);
  return true;
}

tFatError tFatFile::WriteRecord(tFatStamp now) {
  node->record.SetAttributes(node->record.Attributes() | kFatArchive);
  node->record.SetStamp(now);
  if (!node->drive->Update(*node)) return kFatNoSpace;
  isChanged = false;
  return kFatOk;
}

tFatError tFatFile::Flush(tFatStamp now) {
  if (hasSpareClusters) {
    if (!KeepClustersFor(Size())) return kFatNoSpace;
    hasSpareClusters = false;
    isChanged = true;
  }
  if (!isChanged) return kFatOk;
  // The FAT goes first: a card pulled in between then has lost clusters at worst, not a file that
  // runs into free ones.
  if (!node->drive->Flush()) return kFatNoSpace;
  return WriteRecord(now);
}

tFatError tFatFile::Shrink(uint32_t size, tFatStamp now) {
  node->record.SetSize(size);
  position = size;
  if (!KeepClustersFor(size)) return kFatNoSpace;
  if (const tFatError error = WriteRecord(now)) return error;
  return node->drive->Flush() ? kFatOk : kFatNoSpace;
}

tFatError tFatFile::Preallocate(uint32_t clusters, tFatTable::tFit fit, tFatStamp now,
                                uint32_t& added) {
  added = 0;
  tFatTable& table = node->drive->Table();
  const uint64_t size = Size() + uint64_t(clusters) * node->drive->Layout().ClusterBytes();
  if (clusters == 0 || size > UINT32_MAX) return kFatOk;
  const auto last = node->chain.Last(table);
  const auto run = last ? table.AllocateWhole(*last, clusters, fit) : std::nullopt;
  if (!run) return kFatNoSpace;
  if (run->count == 0) return kFatOk;
  node->chain.Append(*run);
  if (*last == 0) node->record.SetFirstCluster(run->first);
  node->record.SetSize(uint32_t(size));
  if (!node->drive->Flush()) return kFatNoSpace;
  added = run->count;
  return WriteRecord(now);
}
