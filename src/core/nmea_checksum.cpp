#include "core/nmea_checksum.h"

namespace {

std::string Checksum(std::string_view characters) {
  constexpr char kDigits[] = "0123456789ABCDEF";
  unsigned sum = 0;
  for (const char c : characters) sum ^= static_cast<unsigned char>(c);
  return {kDigits[sum >> 4], kDigits[sum & 15]};
}

}  // namespace

bool NmeaChecksumValid(std::string_view sentence) {
  if (sentence.ends_with("\r\n")) sentence.remove_suffix(2);
  const auto star = sentence.find('*');
  return sentence.starts_with('$') && star != sentence.npos &&
         sentence.substr(star + 1) == Checksum(sentence.substr(1, star - 1));
}

void NmeaAppendChecksum(std::string& sentence) {
  sentence += '*' + Checksum(std::string_view(sentence).substr(1)) + "\r\n";
}
