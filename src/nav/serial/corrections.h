#pragma once

#include <cstdint>
#include <span>

#include "kernel/host/serial_ports.h"
#include "nav/gps/gps_fix.h"
#include "nav/serial/beacon_receiver.h"
#include "nav/serial/correction_relay.h"
#include "nav/serial/receiver_link.h"
#include "nav/serial/serial_settings.h"

/** Differential corrections: tunes a beacon receiver on a user's port, takes what it hears to the
 *  built-in receiver, and tells that one whose corrections to use. */
class tCorrections {
 public:
  explicit tCorrections(tReceiverLink& receiver) : receiver(receiver) {}

  /** What the built-in receiver was told last. For any task and interrupt. */
  tDifferentialMode Source() const;

  /** For the serial server. */
  void Apply(const tBeaconSettings& wanted);
  /** Beacon receivers may be new on their ports. */
  void TuneAgain();
  /** Listens to one. */
  tSerialPorts::tReceiver Reader();
  void OnSecond(const tSerialPortSettings& ports);

 private:
  void OnCorrections(std::span<const std::uint8_t> bytes);
  void OnStatus(const tBeaconStatus& status, bool isStation);
  void Relay();
  void ChooseSource(bool hasBeacon);

  tReceiverLink& receiver;
  tBeaconSettings settings;
  tCorrectionRelay relay;
  tDifferentialMode source = tDifferentialMode::Satellite;
  std::int64_t satellitesFromMs = 5000;  // the beacon counts as silent from then on
  bool hasAnswered = false;              // a beacon receiver, since the last second
  bool needsTuning = true;
};
