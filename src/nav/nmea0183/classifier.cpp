#include "nav/nmea0183/classifier.h"

#include <algorithm>
#include <iterator>

#include "core/nmea_checksum.h"
#include "nav/nmea0183/sentences.h"

namespace {

constexpr struct {
  std::string_view letters;
  tSentenceKind kind;
} kKinds[] = {
    {"WPL", tSentenceKind::Wpl}, {"RMC", tSentenceKind::Rmc},  {"GGA", tSentenceKind::Gga},
    {"GSA", tSentenceKind::Gsa}, {"GSV", tSentenceKind::Gsv1}, {"MXE", tSentenceKind::Mxe},
    {"MXT", tSentenceKind::Mxt}, {"MRX", tSentenceKind::Mrx},  {"RF1", tSentenceKind::Rf1},
    {"DSC", tSentenceKind::Dsc}, {"DSE", tSentenceKind::Dse},  {"DSI", tSentenceKind::Dsi},
    {"DSR", tSentenceKind::Dsr}, {"HDG", tSentenceKind::Hdg},
};

bool IsLetter(char c) { return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z'); }

tSentenceKind KindOfGsv(std::string_view sentence) {
  const auto gsv = ReadSentence<tGsv>(sentence);
  if (gsv.number < 1 || gsv.number > 4 || gsv.number > gsv.total) return tSentenceKind::Unknown;
  return static_cast<tSentenceKind>(static_cast<int>(tSentenceKind::Gsv1) + gsv.number - 1);
}

}  // namespace

tSentenceKind ClassifyNmeaSentence(std::string_view sentence) {
  if (sentence.size() < 6) return tSentenceKind::Unknown;
  const auto letters = sentence.substr(3, 3);
  if (letters == "WII") return tSentenceKind::Wii;  // comes without a checksum
  if (!NmeaChecksumValid(sentence) || !IsLetter(sentence[1]) || !IsLetter(sentence[2])) {
    return tSentenceKind::Unknown;
  }
  const auto known = std::ranges::find(kKinds, letters, [](auto& row) { return row.letters; });
  if (known == std::end(kKinds)) return tSentenceKind::Unknown;
  return known->kind == tSentenceKind::Gsv1 ? KindOfGsv(sentence) : known->kind;
}
