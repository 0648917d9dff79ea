#pragma once

#include <cstdint>
#include <span>
#include <string>

#include "core/news.h"
#include "kernel/host/serial_ports.h"
#include "kernel/mutex.h"
#include "nav/serial/corrections.h"
#include "nav/serial/receiver_link.h"
#include "nav/serial/serial_settings.h"

/** The unit's serial ports at work: port 0 belongs to the built-in receiver, 1 and 2 to what the
 *  user connects. What arrives goes to the GPS service as the mail of nav/gps/receiver_mail.h.
 *  Settings are put to work by saving them: kSerialPortSettings.Save(ports). */
class tSerialServer {
 public:
  tReceiverLink receiver;
  tCorrections corrections{receiver};

  // ---- to other instruments, from any task and interrupt
  /** To every port that has its output on. Without checksum. */
  void SendNmeaSentence(std::string sentence);
  void SendRadarData(std::span<const std::uint8_t> bytes);
  /** A block of user data for a PC on port 1. */
  void SendDataBlock(std::span<const std::uint8_t> block);
  /** Tells a PC on port 1 what this unit is. False when that fails or the unit has just started. */
  bool SendVersionSentence(const std::string& text);

  // ---- the ports themselves, from any task
  /** Lends port 1 to somebody who opens it himself. A PC that brings data (services/pclink) has its
   *  port without this. */
  void SetNmeaOutputHold(bool on);
  /** Joins a user's port and the receiver's, so that a PC can talk to the receiver. Their speeds meet
   *  when port settings are saved next. */
  void SetPassThrough(bool on, int port);
  /** Sends a pattern that a plug brings back. Takes 300 ms; then the port works as before. */
  bool TestPort(int port);

  void ApplyPortSettings(const tSerialPortSettings& wanted);
  void ApplyBeaconSettings(const tBeaconSettings& wanted);

  /** Told before the ports change. */
  tNews<const tSerialPortSettings&> newPortSettings;
  /** What a radar sends; told inside an interrupt. */
  tNews<std::span<const std::uint8_t>> radarData;

 private:
  friend void StartSerialServer();
  void OnSecond();
  void OpenPorts(const tSerialPortSettings& wanted);
  bool PlaceReceiver(const tSerialPortSettings& wanted);
  bool OpenUserPort(int port, const tSerialPortUse& use, bool takesPositions);
  void SetTicking(bool on);
  /** Somebody else has the port: it is neither written to nor opened. */
  bool IsLent(int port) const;
  /** What the ports are for, less those that are lent or joined with the receiver's. */
  tSerialPortSettings PortsAtWork() const;

  /** Around opening and closing. The kernel lock guards what sending looks at. */
  tMutex mutex{tLockRank::Service};
  tSerialPortSettings ports;
  bool nmeaOutputHold = false;
  bool isTicking = false;
};

tSerialServer& SerialServer();

/** Before the tasks start. */
void StartSerial();
/** The service's row of the task table. */
void StartSerialServer();
