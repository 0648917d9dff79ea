// links: nav
#include "core/nmea_checksum.h"
#include "fuzz/fuzz.h"
#include "nav/gps/nmea_receiver.h"
#include "nav/gps/receiver_protocol.h"

namespace {

bool IsSound(const tSatelliteStatus& status) {
  return status.count >= 0 && status.count <= kMostSatellites;
}

}  // namespace

/** Sentences that passed their checksum and say anything. */
bool FuzzPositionSentences(std::span<const std::uint8_t> bytes) {
  constexpr std::string_view kAddresses[] = {"$GPRMC,", "$GPGGA,", "$GNGSA,", "$GPGSV,", "$PVMXE,"};
  tNmeaReceiver receiver;
  std::string_view rest(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  bool isSound = true;
  for (std::int64_t ms = 0; !rest.empty(); ms += 100) {
    const auto end = rest.find('\n');
    const auto fields = rest.substr(0, end);
    rest.remove_prefix(end == rest.npos ? rest.size() : end + 1);
    for (const auto address : kAddresses) {
      std::string sentence = std::string(address) + std::string(fields);
      NmeaAppendChecksum(sentence);
      const auto report = receiver.Hear(ClassifyNmeaSentence(sentence), sentence, ms);
      isSound &= !report || IsSound(report->satellites);
    }
  }
  return isSound;
}
FUZZ(FuzzPositionSentences,
     {"120000,A,5430.0000,N,01015.0000,E,5.0,90.0,150608,,\n"
      "120000,5430.0000,N,01015.0000,E,2,08,0.9,10.0,M,2.0,M,3,0120\n"
      "3,3,04,,,,,,,,,,,,2.5,1.3,2.1,3\n2,1,08,01,45,090,40,02,45,090,40,03,45,090,40\n"
      "2,2,08,05,45,090,40\n5.5,46,30,180,38,Build: 7\n"})

bool FuzzReceiverWords(std::span<const std::uint8_t> bytes) {
  tReceiverMessage message;
  for (std::size_t i = 0; i + 1 < bytes.size(); i += 2) {
    message.words.push_back(static_cast<std::uint16_t>(bytes[i] | bytes[i + 1] << 8));
  }
  tSatelliteStatus status;
  ReadSolution(message);
  ReadChannels(message, status);
  ReadSky(message, status);
  ReadCorrections(message);
  return IsSound(status);
}
FUZZ(FuzzReceiverWords, {std::string(98, '\1'), std::string(90, '\2'), std::string(38, '\3')})
