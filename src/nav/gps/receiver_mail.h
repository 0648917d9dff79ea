#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "kernel/message.h"

/** What the serial ports bring to the GPS service. */

/** A message of the built-in receiver's binary protocol, in either direction. */
struct tReceiverMessage {
  std::int16_t id = 0;
  std::vector<std::uint16_t> words;
  /** Only sent: 0 in what is received. */
  std::uint16_t flags = 0;
};
struct tReceiverMail : tMessageOf<tComponent::Gps, 0> {
  explicit tReceiverMail(tReceiverMessage message) : message(std::move(message)) {}
  tReceiverMessage message;
};

/** What a receiver of coast stations' corrections tells about itself. */
struct tBeaconStatus {
  int signalStrength = 0;
  int signalToNoise = 0;
  int bitRateIndex = 0;
  float frequencyKHz = 0;

  bool operator==(const tBeaconStatus&) const = default;
};
struct tBeaconMail : tMessageOf<tComponent::Gps, 20> {
  explicit tBeaconMail(const tBeaconStatus& status) : status(status) {}
  tBeaconStatus status;
};

/** An NMEA 0183 sentence from its '$' to its checksum, without the line end. Nobody has looked at
 *  it yet: ClassifyNmeaSentence (nav/nmea0183/classifier.h) judges it. */
struct tSentenceMail : tMessageOf<tComponent::Gps, 21> {
  tSentenceMail(std::string sentence, int port) : sentence(std::move(sentence)), port(port) {}
  std::string sentence;
  /** The serial port: 0 the built-in receiver, 1 and 2 the user's. */
  int port;
};
