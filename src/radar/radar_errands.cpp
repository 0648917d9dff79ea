#include "radar/radar_errands.h"

#include "core/kernel_lock.h"
#include "kernel/mailbox.h"
#include "nav/serial/serial_server.h"
#include "ui/toolkit/system.h"

namespace {

struct tErrandsMessage : tMessageOf<tComponent::Radar, 38> {};

void SetRateOfRadarPorts(int baud) {
  tSerialPortSettings ports = kSerialPortSettings.Load();
  for (tSerialPortUse* port : {&ports.port1, &ports.port2}) {
    if (!port->radar) continue;
    port->baudIndex = static_cast<int>(std::ranges::find(kBaudTable, baud) - kBaudTable);
  }
  if (!ports.HasRadar()) return;
  kSerialPortSettings.Save(ports);
  // After a power cut the scanner still talks at this rate, and may have to be switched off.
  kSerialPortSettings.Commit();
}

}  // namespace

void tRadarErrands::Note(scanner::tBytes bytes, std::function<void()> then) {
  tKernelLock lock;
  if (waiting.empty()) Post<tErrandsMessage>(runner);
  if (waiting.empty() || waiting.back().then) waiting.emplace_back();
  tErrand& last = waiting.back();
  last.bytes.insert(last.bytes.end(), bytes.begin(), bytes.end());
  last.then = std::move(then);
}

void tRadarErrands::Send(scanner::tBytes bytes) { Note(bytes, nullptr); }
void tRadarErrands::Add(std::function<void()> errand) { Note({}, std::move(errand)); }

void tRadarErrands::SetBaudRate(int baud) {
  Add([baud] { SetRateOfRadarPorts(baud); });
}

void tRadarErrands::RaiseAlarm(int alarm) {
  Add([alarm] { System().RaiseAlarm(alarm); });
}

void tRadarErrands::Run() {
  std::deque<tErrand> due;
  {
    tKernelLock lock;
    if (waiting.empty()) return;
    due.swap(waiting);
  }
  for (const tErrand& errand : due) {
    SerialServer().SendRadarData(errand.bytes);
    if (errand.then) errand.then();
  }
}
