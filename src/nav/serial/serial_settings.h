#pragma once

#include <cstdint>

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

/** Bits a second by the index that settings keep. */
inline constexpr std::int32_t kBaudTable[] = {1200,  2400,   4800,   9600,   19200, 38400,
                                              57600, 115200, 230400, 460800, 921600};

/** What one of the user's serial ports is for. */
struct tSerialPortUse {
  std::int32_t baudIndex;
  bool nmeaOut = false;
  bool nmeaIn = false;
  /** A receiver of corrections, told by single bytes or by "$PSLIB" sentences. */
  bool beaconBinary = false;
  bool beaconPslib = false;
  bool radar = false;
  bool xmRadio = false;  // keeps the radar off the port
  bool reserved[2] = {};

  bool HasBeacon() const { return beaconBinary || beaconPslib; }
};

/** Ports 1 and 2. Port 0 is the built-in receiver's. Saving puts it to work. */
struct tSerialPortSettings {
  tSerialPortUse port1{.baudIndex = 2};
  tSerialPortUse port2{.baudIndex = 3};
  /** Positions come from port 1. Those of port 2 come with its other input. */
  bool port1GpsIn = false;

  /** Takes the place of the built-in receiver. */
  bool HasExternalGps() const { return port1GpsIn || port2.nmeaIn; }
  bool HasRadar() const { return port1.radar || port2.radar; }
  /** A radar has its port to itself, at the speed of its interface module. It leaves the port as that
   *  of a new unit. */
  void SetRadar(tSerialPortUse tSerialPortSettings::*port, bool on) {
    constexpr int kModuleBaudIndex = 8;
    this->*port = {.baudIndex = on ? kModuleBaudIndex : (tSerialPortSettings().*port).baudIndex,
                   .radar = on};
    if (port == &tSerialPortSettings::port1) port1GpsIn = false;
  }
  bool TakesPositionsFrom(int port) const {
    return port == 0 || (port == 1 && port1GpsIn) || (port == 2 && port2.nmeaIn);
  }
  /** Waypoints, headings and distress calls. */
  bool TakesNewsFrom(int port) const {
    return (port == 1 && port1.nmeaIn) || (port == 2 && port2.nmeaIn);
  }

  void Fields(auto& record) {
    record.Int16(port1.baudIndex).Bool(port1.nmeaOut, port1.beaconBinary, port1.beaconPslib);
    record.Int16(port2.baudIndex).Bool(port2.nmeaOut, port2.beaconBinary, port2.beaconPslib);
    record.Bool(port1.nmeaIn, port2.nmeaIn, port1GpsIn);
    record.Bool(port1.reserved[0], port2.reserved[0], port1.reserved[1]);
    record.Bool(port1.radar, port1.xmRadio, port2.reserved[1], port2.radar, port2.xmRadio);
  }
  void Mend() {
    const auto isInTable = [](std::int32_t i) { return i >= 0 && i < std::ssize(kBaudTable); };
    if (!isInTable(port1.baudIndex)) port1.baudIndex = 2;
    if (!isInTable(port2.baudIndex)) port2.baudIndex = 3;
  }
};
inline constexpr tSettingsRecord<tSerialPortSettings> kSerialPortSettings{
    .number = 20, .onSave = TellOwner<tSerialPortSettings>};

/** Which sentences go out, and the station that a differential beacon receiver listens to. */
struct tBeaconSettings {
  /** Bits of tOutputSentence (nav/nmea0183/output.h). */
  std::uint32_t outputSentenceMask = 0xFFFFFFFF;
  bool beaconAutoTune = false;
  std::int32_t beaconBitRateIndex = 3;  // 25, 50, 100 or 200 bits a second
  float beaconFrequencyKHz = 299;

  void Fields(auto& record) {
    record.UInt32(outputSentenceMask).Bool(beaconAutoTune);
    record.Int16(beaconBitRateIndex).Float(beaconFrequencyKHz);
  }
  void Mend() {
    const tBeaconSettings first;
    if (beaconBitRateIndex < 0 || beaconBitRateIndex > 3) {
      beaconBitRateIndex = first.beaconBitRateIndex;
    }
    // What the receivers' two-part frequency code can say.
    if (!(beaconFrequencyKHz >= 0 && beaconFrequencyKHz < 409.6F)) {
      beaconFrequencyKHz = first.beaconFrequencyKHz;
    }
  }
};
inline constexpr tSettingsRecord<tBeaconSettings> kBeaconSettings{
    .number = 19, .onSave = TellOwner<tBeaconSettings>};
