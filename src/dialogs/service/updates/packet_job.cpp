#include "dialogs/service/updates/packet_job.h"

#include "core/trace.h"
#include "dialogs/service/percent.h"
#include "nav/gps/gps.h"
#include "services/alarms/alarm_manager.h"

namespace {

using namespace std::string_view_literals;

constexpr std::uint8_t kProduct = 0x97;
constexpr int kRestartMs = 1000;

}  // namespace

tPacketJob::~tPacketJob() {
  if (hadAlarms) AlarmManager().SetEnabled(*hadAlarms);
}

int tPacketJob::Packets() const {
  return static_cast<int>((image.size() + kPcBlockBytes - 1) / kPcBlockBytes);
}

int tPacketJob::Percent() const {
  return PercentOf(std::int64_t{packet} * kPcBlockBytes, std::ssize(image));
}

void tPacketJob::OnHeartbeat() {
  if (next != tNext::Heartbeat) return;
  next = packet < Packets() ? tNext::Packet : tNext::End;
  if (next == tNext::Packet) Pause(packet == 0 ? target.firstPauseMs : target.pauseMs);
}

void tPacketJob::Work() {
  switch (next) {
    case tNext::Greeting:
      Greet();
      next = tNext::Header;
      return Pause(kRestartMs);
    case tNext::Header:
      next = tNext::Heartbeat;
      return SendHeader();
    case tNext::Heartbeat:
      return;
    case tNext::Packet:
      next = tNext::Heartbeat;
      return SendPacket();
    case tNext::End:
      if (IsSent()) Finish();
      return;
  }
}

/** A receiver that says nothing is in its boot loader already. */
void tPacketJob::Greet() {
  if (target.port != tBorrowedPort::kReceiverPort) return;
  if (!GPS().IsReceiverDataPresent()) {
    return DbgPrintf("No reprogram command sent (GPS Not Responding)");
  }
  DbgPrintf("Reprogram command");
  Write("$PVMXREPROG,*28\r\n\0"sv);
}

void tPacketJob::SendHeader() {
  const auto length = static_cast<std::uint32_t>(target.rateIndex << 16 | Packets());
  Write(tPcHeader{kPcBlocks, length, kPcUnitKind, kProduct}.Bytes());
  hadAlarms = AlarmManager().IsEnabled();
  AlarmManager().SetEnabled(false);
  lastPacketMs = Now();
}

void tPacketJob::SendPacket() {
  const std::int64_t tookMs = Now() - std::exchange(lastPacketMs, Now());
  shortestMs = std::min(shortestMs, tookMs);
  DbgPrintf("Packet time: %d, Min time: %d", static_cast<int>(tookMs),
            static_cast<int>(shortestMs));
  const auto rest = std::span(image).subspan(static_cast<std::size_t>(packet) * kPcBlockBytes);
  Write(MakePcBlock(packet++, rest.first(std::min<std::size_t>(rest.size(), kPcBlockBytes))));
}
