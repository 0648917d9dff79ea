#include "nav/gps/receiver_control.h"

#include <utility>

#include "core/geo/rounding.h"
#include "nav/nmea0183/receiver_commands.h"
#include "nav/serial/serial_server.h"

namespace {

tReceiverLink& Receiver() { return SerialServer().receiver; }

void AskForBinary() { Receiver().Send("$PRWIIPRO,,RBIN"); }

/** For what only the binary protocol can say. */
void SendBinary(const tReceiverMessage& command) {
  if (!Receiver().IsNmea()) Receiver().Send(command);
}

}  // namespace

void tReceiverControl::Seek() {
  if (!Receiver().IsOpen()) {
    secondsAtSpeed = 0;  // it will open at a speed of its own
  } else if (++secondsAtSpeed <= 0) {
    return;
  }
  isConfigured = false;
  // In three seconds even a receiver that speaks every other second is heard whole, wherever it
  // begins. Slower ones fall into a round of seven seconds sooner or later.
  const int listenSeconds = Receiver().Baud() == 4800 ? 3 : 4;
  if (secondsAtSpeed > listenSeconds) {
    Receiver().SetBaud(Receiver().Baud() == 4800 ? 9600 : 4800);
    secondsAtSpeed = 1;
  }
  AskForBinary();
}

void tReceiverControl::OnHeard() {
  if (std::exchange(secondsAtSpeed, -6) >= 0) AskForBinary();
}

void tReceiverControl::Configure(bool isPinning, const tSerialPortSettings& ports) {
  if (std::exchange(isConfigured, true)) return;
  SendPinning(isPinning);
  SendBinary(LimitsCommand());
  SendBinary(CorrectionsRequest());
  SendCorrectionSource(ports);
}

void tReceiverControl::SendHint(const tReceiverHint& hint) {
  if (!Receiver().IsNmea()) return Receiver().Send(HintCommand(hint));
  Receiver().Send(BuildPsrf104Sentence(hint.position, RoundToInt32(hint.altitudeFt),
                                       hint.utc.ToSeconds(), tReceiverStart::FromHint));
}

void tReceiverControl::SendSearch(const tLatLon& position, double altitudeFt) {
  if (!Receiver().IsNmea()) return Receiver().Send(SearchCommand());
  Receiver().Send(
      BuildPsrf104Sentence(position, RoundToInt32(altitudeFt), 0, tReceiverStart::Search));
}

void tReceiverControl::SendPinning(bool on) { SendBinary(PinningCommand(on)); }

void tReceiverControl::SendCorrectionSource(const tSerialPortSettings& ports) {
  SendBinary(CorrectionSourceCommand(ports.port1.HasBeacon() || ports.port2.HasBeacon()));
}
