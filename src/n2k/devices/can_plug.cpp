#include "n2k/devices/can_plug.h"

#include "core/kernel_lock.h"
#include "core/trace.h"
#include "host/clock.h"
#include "kernel/host/can_bridge.h"
#include "kernel/host/can_driver.h"
#include "n2k/traffic_log.h"

namespace {

bool IsOk(tCanStatus status) { return status == tCanStatus::Ok; }

bool GoOnBus(int handle) {
  return IsOk(CanBridgeSetOutputControl(handle, tCanOutput::Normal)) &&
         IsOk(CanBridgeSetBusParams(handle, kCan250Kbit));
}

bool OpenAdapter(int& handle) {
  if (!IsOk(CanBridgeOpen(tCanIds::Extended, handle))) return false;
  const bool isOpen = IsOk(CanBridgeSetAccept(handle, tCanAccept::ExtendedCode, 0)) &&
                      IsOk(CanBridgeSetAccept(handle, tCanAccept::ExtendedMask, 0)) &&
                      GoOnBus(handle);
  if (!isOpen) CanBridgeClose(handle);
  return isOpen;
}

}  // namespace

bool tCanPlug::Open() {
  CanBridgeInit();
  const bool isServer = OpenAdapter(handle);
  DbgPrintf("Server=%c, Client=%c", isServer ? 'Y' : 'N', isServer ? 'N' : 'Y');
  return isServer || GoOnBus(handle);
}

bool tCanPlug::Read(tCanFrame& frame) {
  if (!IsOk(CanBridgeRead(handle, frame))) return false;
  if (frame.flags & tCanFrame::Error) ++receiveErrors;
  Log(frame, false);
  return true;
}

bool tCanPlug::Write(const tCanFrame& frame) {
  const bool isSent = IsOk(CanBridgeWrite(handle, frame));
  if (!isSent) ++sendErrors;
  Log(isSent ? frame : tCanFrame{.flags = tCanFrame::Error}, true);
  return isSent;
}

void tCanPlug::Log(tCanFrame frame, bool isSent) {
  if (!IsN2kTrafficLogOpen()) return;
  if (isSent) frame.time = static_cast<std::uint16_t>(host::TheClock().Milliseconds());
  tKernelLock lock;
  lines += TrafficLogLine(frame, isSent);
}

void tCanPlug::WriteLog() {
  std::string taken;
  {
    tKernelLock lock;
    taken.swap(lines);
  }
  if (!taken.empty()) WriteN2kTrafficLog(taken);
}

tBusStatistics tCanPlug::Measure() {
  const std::int64_t now = host::TheClock().Milliseconds();
  const auto count = [now](int total, tRate& rate) {
    return tBusStatistics::tCount{total, rate.Measure(total, now)};
  };
  return {count(tCanDriver::FramesSent(), sentRate),
          count(tCanDriver::FramesReceived(), receivedRate), count(sendErrors, sendErrorRate),
          count(receiveErrors, receiveErrorRate)};
}
