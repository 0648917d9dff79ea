#include "services/pclink/serial_number_line.h"

#include <charconv>

#include "core/nmea_checksum.h"

namespace {

constexpr std::string_view kAsk = ",12";
constexpr std::string_view kSet = ",13";

}  // namespace

std::string AnswerSerialNumberLine(std::string_view line, std::uint64_t& serialNumber) {
  if (line.starts_with(kSet) && line.size() > kSet.size()) {
    const std::string_view number = line.substr(kSet.size() + 1);
    std::uint64_t value = 0;
    const auto read = std::from_chars(number.begin(), number.end(), value);
    if (read.ec != std::errc()) return "";
    serialNumber = value;
  } else if (!line.starts_with(kAsk)) {
    return "";
  }
  std::string answer = "$PVMXSNUM," + std::to_string(serialNumber);
  NmeaAppendChecksum(answer);
  return answer;
}
