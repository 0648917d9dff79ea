#include "storage/devices/sd_link.h"

#include <algorithm>

#include "core/stopwatch.h"

namespace {
constexpr int kControllerHz = 75'000'000;
constexpr int kTries = 21;
constexpr int64_t kResponseUs = 992;
constexpr int64_t kBusyUs = 100;
}  // namespace

tCardResult StatusToError(uint32_t status) {
  constexpr struct {
    int bit;
    tCardResult result;
  } kErrors[] = {
      {13, kCardEraseReset},          {22, kCardIllegalCommand}, {23, kCardCommandCrcError},
      {28, kCardEraseSequenceError},  {30, kCardAddressError},   {15, kCardProtectedEraseSkipped},
      {20, kCardControllerError},     {21, kCardEccFailed},      {26, kCardWriteProtected},
      {27, kCardEraseParameterError}, {31, kCardOutOfRange},
  };
  for (const auto& error : kErrors)
    if (status >> error.bit & 1) return error.result;
  return kCardOk;
}

void tSdLink::SetClock(int hz) {
  int divider = kControllerHz / (2 * hz);
  if (divider > 0 && kControllerHz / (2 * divider) <= hz) divider--;
  divider = std::min(divider, 255);
  controller.SetDivider(divider);
  clockHz = kControllerHz / (2 * (divider + 1));
}

tCardResult tSdLink::SendCommand(uint8_t command, uint32_t argument, tResponse response,
                                 bool waitBusy) {
  tStopwatch idle;
  while (controller.Status() & kSdCommandActive && idle.Sample() <= kResponseUs)
    controller.Pause(10);
  controller.Send(command, argument, response);

  const uint32_t done = response == tResponse::None ? kSdCommandSent : kSdResponseReady;
  tStopwatch waiting;
  for (controller.Pause(10); !(controller.Status() & done); controller.Pause(10)) {
    if (waiting.Sample() > kResponseUs) return kCardResponseTimeout;
  }
  if (!waitBusy) return kCardOk;

  tStopwatch busy;
  while (!(controller.Status() & (kSdBusyEnded | kSdDataErrors))) {
    if (busy.Sample() <= kBusyUs) continue;
    for (int i = 0; i < 512; i++) {
      controller.ReadFifo();
      controller.Pause(10);
    }
    controller.ClearStatus();
    return kCardBusy;
  }
  return kCardOk;
}

tCardResult tSdLink::Command(uint8_t command, uint32_t argument, tResponse response,
                             bool waitBusy) {
  for (int i = 0; i < kTries; i++)
    if (SendCommand(command, argument, response, waitBusy) == kCardOk) return kCardOk;
  return kCardRetriesExhausted;
}

tCardResult tSdLink::CommandWithStatus(uint8_t command, uint32_t argument, bool waitBusy) {
  if (const tCardResult result = Command(command, argument, tResponse::Short, waitBusy))
    return result;
  return StatusToError(Response());
}
