#pragma once

#include <optional>

#include "core/byte_array.h"
#include "dialogs/service/updates/serial_job.h"
#include "services/pclink/pc_frame.h"

/** Software in numbered packets, one for each heartbeat. Nothing is acknowledged: the pace leaves
 *  the other side the time to program each. No alarm is raised meanwhile. */
class tPacketJob : public tSerialJob {
 public:
  /** Packets are counted in 16 bits. */
  static constexpr int kLargestImage = 0xFFFF * kPcBlockBytes;

  struct tTarget {
    int port;
    int baud;
    std::uint8_t rateIndex;  // by which the header names that speed
    int firstPauseMs;        // in which it erases its flash
    int pauseMs;
  };
  static constexpr tTarget kGpsModule{tBorrowedPort::kReceiverPort, 57600, 3, 0, 0};
  static constexpr tTarget kDisplay{tBorrowedPort::kLinkPort, 230400, 5, 8000, 100};

  tPacketJob(const tTarget& target, tByteArray image)
      : tSerialJob(target.port, target.baud), target(target), image(std::move(image)) {}
  ~tPacketJob() override;

  void OnHeartbeat() override;
  int Percent() const override;

 private:
  enum class tNext { Greeting, Header, Heartbeat, Packet, End };

  void Work() override;
  int Packets() const;
  void Greet();
  void SendHeader();
  void SendPacket();

  const tTarget target;
  const tByteArray image;
  tNext next = tNext::Greeting;
  int packet = 0;
  std::optional<bool> hadAlarms;
  std::int64_t lastPacketMs = 0;
  std::int64_t shortestMs = INT32_MAX;
};
