#include "kernel/host/can_bridge.h"

#include <array>
#include <atomic>
#include <utility>

#include "core/kernel_lock.h"
#include "core/trace.h"
#include "kernel/host/can_driver.h"
#include "kernel/tick.h"

namespace {

constexpr int kPollMs = 10;

/** One task reads, the timer interrupt writes. Equal indices mean empty, so one entry stays free.
 */
class tFrameRing {
 public:
  bool IsFull() const { return Next(writeIndex) == readIndex; }
  void Put(const tCanFrame& frame) {
    const std::uint8_t next = Next(writeIndex);
    frames[next] = frame;
    writeIndex = next;
  }
  bool Take(tCanFrame& frame) {
    if (readIndex == writeIndex) return false;
    const std::uint8_t next = Next(readIndex);
    frame = frames[next];
    readIndex = next;
    return true;
  }
  void Clear() { readIndex = writeIndex.load(); }

 private:
  static std::uint8_t Next(std::uint8_t index) { return static_cast<std::uint8_t>(index + 1); }

  std::array<tCanFrame, 256> frames;
  std::atomic<std::uint8_t> readIndex = 0;
  std::atomic<std::uint8_t> writeIndex = 0;
};

struct tChannel {
  std::atomic<bool> initialised = false;
  std::atomic<bool> open = false;
  std::atomic<bool> running = false;
  std::atomic<bool> silent = true;
  bool extended = false;
  tFrameRing ring;
  std::function<tCanStatus(const tCanFrame&)> clientSend;
  std::function<void()> clientStep;
};

// Never ended: the tick still polls while the process exits.
tChannel& Channel() {
  static tChannel& channel = *new tChannel;
  return channel;
}

/** What every call on an open channel asks first. */
tCanStatus Check(int handle) {
  if (!Channel().initialised) return tCanStatus::NotInitialised;
  return handle == kCanHandle && Channel().open ? tCanStatus::Ok : tCanStatus::InvalidHandle;
}

/** A copy, since the task that joins or leaves a network may replace it while it runs. */
auto ClientSend() {
  tKernelLock lock;
  return Channel().clientSend;
}

void ReceivePoll(int) {
  tChannel& channel = Channel();
  if (!channel.running) return;
  for (tCanFrame frame; tCanDriver::Read(frame);) {
    HurryTick();
    if (!channel.ring.IsFull()) channel.ring.Put(frame);
    if (channel.clientStep && frame.id != 0) channel.clientStep();
  }
}

bool IsBetween(int low, int value, int high) { return low <= value && value <= high; }

bool IsPossible(const tCanTiming& timing) {
  return IsBetween(1, timing.segment1, 8) && IsBetween(1, timing.segment2, 8) &&
         IsBetween(1, timing.jumpWidth, 8) && IsBetween(1, timing.samples, 4) &&
         (timing.syncMode == 1 || timing.syncMode == 3);
}

}  // namespace

tCanStatus CanBridgeInit() {
  if (!Channel().initialised.exchange(true)) AddTickDuty(CanPoll, kPollMs, ReceivePoll);
  return tCanStatus::Ok;
}

tCanStatus CanBridgeOpen(tCanIds ids, int& handle) {
  tChannel& channel = Channel();
  if (!channel.initialised) return tCanStatus::NotInitialised;
  if (ids != tCanIds::Standard && ids != tCanIds::Extended) return tCanStatus::BadParameter;
  if (channel.open.exchange(true)) return tCanStatus::AlreadyOpen;
  if (!tCanDriver::Open()) {
    channel.open = false;
    return tCanStatus::InvalidHandle;
  }
  channel.extended = ids == tCanIds::Extended;
  handle = kCanHandle;
  return tCanStatus::Ok;
}

tCanStatus CanBridgeClose(int handle) {
  if (const auto status = Check(handle); status != tCanStatus::Ok) return status;
  tCanDriver::Close();
  tChannel& channel = Channel();
  channel.silent = true;
  channel.running = false;
  channel.ring.Clear();
  channel.open = false;
  return tCanStatus::Ok;
}

tCanStatus CanBridgeSetOutputControl(int handle, tCanOutput output) {
  if (const auto status = Check(handle); status != tCanStatus::Ok) return status;
  if (output != tCanOutput::Silent && output != tCanOutput::Normal) return tCanStatus::BadParameter;
  Channel().silent = output == tCanOutput::Silent;
  return tCanStatus::Ok;
}

tCanStatus CanBridgeSetAccept(int handle, tCanAccept part, std::uint32_t value) {
  if (const auto status = Check(handle); status != tCanStatus::Ok) return status;
  const bool extended = part == tCanAccept::ExtendedCode || part == tCanAccept::ExtendedMask;
  const bool code = part == tCanAccept::StandardCode || part == tCanAccept::ExtendedCode;
  if (extended != Channel().extended || (!code && !extended && part != tCanAccept::StandardMask)) {
    return tCanStatus::BadParameter;
  }
  (code ? tCanDriver::SetAcceptCode : tCanDriver::SetAcceptMask)(extended, value);
  return tCanStatus::Ok;
}

tCanStatus CanBridgeSetBusParams(int handle, int frequency, const tCanTiming& timing) {
  if (const auto status = Check(handle); status != tCanStatus::Ok) return status;
  if (frequency <= 0 ? frequency != kCan250Kbit : !IsPossible(timing)) {
    return tCanStatus::BadParameter;
  }
  Channel().running = true;
  return tCanStatus::Ok;
}

tCanStatus CanBridgeWrite(int handle, const tCanFrame& frame) {
  if (const auto status = Check(handle); status != tCanStatus::Ok) return status;
  tChannel& channel = Channel();
  if (!channel.running || channel.silent) return tCanStatus::InvalidHandle;
  const auto wanted = channel.extended ? tCanFrame::Extended : tCanFrame::Standard;
  if (frame.flags & (tCanFrame::Remote | tCanFrame::Error) || !(frame.flags & wanted) ||
      frame.length > frame.data.size()) {
    return tCanStatus::BadParameter;
  }
  if (const auto send = ClientSend()) {
    tCanDriver::CountSent();
    const tCanStatus status = send(frame);
    DbgPrintf("CAN: SendN2k status = %i", static_cast<int>(status));
    return status;
  }
  return tCanDriver::Write(frame) ? tCanStatus::Ok : tCanStatus::SendBufferFull;
}

tCanStatus CanBridgeRead(int handle, tCanFrame& frame) {
  if (const auto status = Check(handle); status != tCanStatus::Ok) return status;
  if (!Channel().running) return tCanStatus::InvalidHandle;
  return Channel().ring.Take(frame) ? tCanStatus::Ok : tCanStatus::NoMessage;
}

void SetCanBridgeClient(std::function<tCanStatus(const tCanFrame&)> send,
                        std::function<void()> step) {
  tKernelLock lock;
  Channel().clientSend = std::move(send);
  Channel().clientStep = std::move(step);
}
