// links: nav
#include "core/nmea_checksum.h"
#include "fuzz/fuzz.h"
#include "nav/nmea0183/classifier.h"
#include "nav/nmea0183/sentences.h"
#include "nav/nmea0183/waypoint_sentences.h"
#include "nav/serial/beacon_receiver.h"
#include "nav/serial/receiver_framer.h"
#include "nav/serial/sentence_framer.h"

namespace {

bool IsOnEarth(const std::optional<tLatLon>& position) {
  return !position || (std::abs(position->lat) <= kHalfPi && std::abs(position->lon) <= kPi);
}

/** Reads it as if its checksum were good, since damage seldom leaves it so. */
bool IsReadSoundly(std::string sentence) {
  sentence.resize(std::min(sentence.find('*'), sentence.size()));
  NmeaAppendChecksum(sentence);
  ClassifyNmeaSentence(sentence);
  tDscCall call;
  DecodeDscCall(call, sentence, tDateTime());
  DecodeDscExpansion(call, sentence);
  tWaypoint waypoint;
  DecodeWplSentence(waypoint, sentence, tDateTime());
  ReadSentence<tGga>(sentence);
  ReadSentence<tGsa>(sentence);
  ReadSentence<tMxe>(sentence);
  const auto heading = ReadSentence<tHdg>(sentence).Heading();
  const auto rmc = ReadSentence<tRmc>(sentence);
  const tDateTime utc = rmc.utc.value_or(tDateTime());
  return IsOnEarth(rmc.position) && utc.hour < 24 && utc.month <= 12 &&
         (!heading || (*heading >= 0 && *heading < kTwoPi)) &&
         ReadSentence<tGsv>(sentence).satellites.size() <= 4;
}

}  // namespace

/** Whatever a port brings, each sentence is one line, and what it says is possible. */
bool FuzzSentences(std::span<const std::uint8_t> bytes) {
  tSentenceFramer framer;
  bool isSound = true;
  framer.Feed(bytes, [&](const std::string& sentence) {
    isSound = isSound && sentence.find('$') == 0 && sentence.size() <= 328 &&
              sentence.find_first_of("\r\n") == sentence.npos && IsReadSoundly(sentence);
  });
  return isSound;
}
FUZZ(FuzzSentences,
     {"$GPRMC,225446,A,4916.45,N,12311.12,W,000.5,054.7,191108,020.3,E*63\r\n",
      "$GPGSV,3,3,09,24,05,010,,1*5C\r\n$HCHDG,1.5,2.0,W,12.6,W*57\r\n",
      "$CDDSC,12,3664251410,12,05,00,2341215130,1230,,,S,E*6A\r\n",
      "$CDDSE,1,1,A,,00,12345678,02,0123,03,,06,5*1F\r\n$ECWPL,4917.16,N,12310.64,W,A*65\r\n"})

/** A message that is taken for good says the same when it is sent again. */
bool FuzzReceiverMessages(std::span<const std::uint8_t> bytes) {
  tReceiverFramer framer;
  bool isSound = true;
  framer.Feed(bytes, [&](tReceiverMessage message) {
    tReceiverFramer again;
    bool isSame = false;
    again.Feed(ReceiverFrame(message), [&](tReceiverMessage copy) {
      isSame = copy.id == message.id && copy.words == message.words;
    });
    isSound = isSound && isSame && message.words.size() <= 249;
  });
  return isSound;
}
FUZZ(FuzzReceiverMessages,
     {std::string("\xFF\x81\xE8\x03\x02\x00\x00\x00\x17\x7A\x01\x00\x02\x00\xFD\xFF", 16)})

/** No byte of the corrections gets lost, and the station is one that the settings can name. */
bool FuzzBeacon(std::span<const std::uint8_t> bytes) {
  tBeaconReader reader;
  std::size_t corrections = 0;
  bool isSound = true;
  reader.Feed(bytes, {[&](auto run) { corrections += run.size(); },
                      [&](const tBeaconStatus& status, bool) {
                        isSound = isSound && status.bitRateIndex >= 0 && status.bitRateIndex <= 3 &&
                                  status.frequencyKHz >= 0 && status.frequencyKHz < 410;
                      }});
  return isSound && corrections == static_cast<std::size_t>(std::ranges::count_if(
                                       bytes, [](std::uint8_t byte) { return byte < 0xC0; }));
}
FUZZ(FuzzBeacon, {"\xC1\xEE\xEE\xD7\xC0\xC0\xC0"
                  "fY\xC5\xC1\xC2\xC3"})
