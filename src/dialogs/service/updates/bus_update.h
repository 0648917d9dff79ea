#pragma once

#include <optional>
#include <vector>

#include "core/text/string.h"
#include "n2k/devices/reprogramming.h"

/** An update file on its way to all devices of the NMEA 2000 network that it is meant for. They take
 *  the same packets at the same time, so a block goes out when all are ready for it. The owner guards
 *  it, with a lock that comes before BusData(). */
class tBusUpdate {
 public:
  /** A file begins with its version, its checksum and the model that it is for. */
  static constexpr int kHeaderBytes = 14;
  /** Packets are numbered in 16 bits, and devices ask for up to 32 behind the last. */
  static constexpr int kLargestFile = (0x10000 - 32) * kImagePacketBytes;

  struct tDevice {
    enum tState { Unheard, Receiving, Ready, Complete, Failed };

    std::uint8_t address;
    int uniqueNumber;  // by which it is known, whatever its address becomes
    std::int64_t heardMs;
    tState state = Unheard;
    const char* status = "Ready";  // for Tr()
    int packetsDone = 0;
    int nextPacket = 0;

    bool HasEnded() const { return state == Complete || state == Failed; }
  };
  enum class tEnd { Success, TimeOut, ChecksumError };

  /** Of a file with a whole header. Looks who is there. */
  explicit tBusUpdate(tImage file);
  ~tBusUpdate();

  /** Offers the file. Until then devices are not listened to. */
  void Start();
  /** Answers a device. What comes back is a complaint of it that the user shall read. */
  std::optional<tString> OnStatus(const tImageStatus& status);
  /** Says once how it has ended. */
  std::optional<tEnd> TakeEnd();

  tString ProductName() const;
  const std::vector<tDevice>& Devices() const { return devices; }
  /** Of the file, for as long as nobody is listed. */
  int Percent() const;
  int Percent(const tDevice& device) const;

 private:
  /** Null for one without a NAME. */
  tDevice* DeviceAt(std::uint8_t address);
  int PacketLimit() const;
  /** Gauges go on without each other. */
  bool IsForGauges() const;
  void Offer(bool isStart);
  void OnPacketRequest(tDevice* device, std::uint32_t packet);
  void OnReady(tDevice* device, const tImageStatus& status);
  bool AreAllReady();
  void OnDeviceEnded(tDevice* device, tDevice::tState state, const char* status);

  const tImage file;
  tImageOffer offer;
  std::vector<tDevice> devices;
  bool isRunning = false;
  /** Only somebody without a NAME has answered. */
  bool isAnonymous = false;
  /** What the last device that ended has said. */
  std::optional<tDevice::tState> lastResult;
  std::int64_t heardMs = 0;  // anybody
  int nextPacket = 0;        // for a device that is not listed
  int furthestPacket = 0;
};
