#pragma once

#include "nav/gps/receiver_protocol.h"
#include "nav/serial/serial_settings.h"

/** The unit's side of the talk with its built-in receiver: finds its speed, asks it for its binary
 *  protocol, and puts each wish into the language that it speaks at the moment. */
class tReceiverControl {
 public:
  /** Once a second, whoever else tells where the boat is. */
  void Seek();
  /** The receiver is understood: the speed is right, and is kept for the next 6 s. */
  void OnHeard();
  /** Sets up a receiver that speaks binary for the first time since it was found. */
  void Configure(bool isPinning, const tSerialPortSettings& ports);

  void SendHint(const tReceiverHint& hint);
  void SendSearch(const tLatLon& position, double altitudeFt);
  void SendPinning(bool on);
  void SendCorrectionSource(const tSerialPortSettings& ports);

 private:
  int secondsAtSpeed = 0;
  bool isConfigured = false;
};
