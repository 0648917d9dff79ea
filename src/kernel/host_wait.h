#pragma once

#include <cstddef>
#include <cstdint>

#include "host/file.h"

/** Stands round a call of the PC that may take long. The task steps aside and keeps its mutexes;
 *  all others run meanwhile, less urgent ones too, and at the end it waits for its turn again.
 *
 *      tHostWait wait;
 *      return file.Sync();
 *
 *  Inside it nothing calls the kernel or the device heap, or touches what other tasks may reach.
 *  Does nothing for an interrupt, under the kernel lock and in the initialiser of a static. */
class tHostWait {
 public:
  tHostWait();
  ~tHostWait();
  tHostWait(const tHostWait&) = delete;
  tHostWait& operator=(const tHostWait&) = delete;

 private:
  const bool isAside;
};

/** ReadAt that steps aside only for what the PC has to fetch from the disk. */
std::size_t ReadAside(const host::tFile& file, std::int64_t offset, void* out, std::size_t count);
