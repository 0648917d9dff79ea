#include "kernel/host_wait.h"

#include "kernel/scheduler.h"

tHostWait::tHostWait() : isAside(scheduler::StepAside()) {}

tHostWait::~tHostWait() {
  if (isAside) scheduler::ComeBack();
}

std::size_t ReadAside(const host::tFile& file, std::int64_t offset, void* out, std::size_t count) {
  const std::size_t atHand = file.ReadAtOnce(offset, out, count);
  if (atHand == count) return count;
  tHostWait wait;
  return atHand + file.ReadAt(offset + static_cast<std::int64_t>(atHand),
                              static_cast<char*>(out) + atHand, count - atHand);
}
