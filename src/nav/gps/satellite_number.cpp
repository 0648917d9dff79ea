#include "nav/gps/satellite_number.h"

namespace {

constexpr struct {
  std::string_view letters;
  int system;
  int first;
} kSystems[] = {{"GA", 3, 300}, {"GB", 4, 400}, {"BD", 4, 400}};

/** Those that send corrections, as sentences number them, and what these leave out. */
constexpr int kFirstAugmentation = 33, kLastAugmentation = 64, kShortened = 87;

}  // namespace

std::int16_t SatelliteNumber(std::int16_t said, std::string_view letters, int system) {
  constexpr int kMostOfASystem = 99;
  if (said < 1 || said > kMostOfASystem) return said;
  for (const auto& row : kSystems) {
    if (letters == row.letters || system == row.system) {
      return static_cast<std::int16_t>(said + row.first);
    }
  }
  const bool isAugmentation = said >= kFirstAugmentation && said <= kLastAugmentation;
  return static_cast<std::int16_t>(isAugmentation ? said + kShortened : said);
}

std::optional<std::int16_t> SentenceNumber(std::int16_t prn) {
  constexpr int kFirstOfOthers = 300;
  if (prn >= kFirstOfOthers) return std::nullopt;
  const int shortened = prn - kShortened;
  const bool isAugmentation = shortened >= kFirstAugmentation && shortened <= kLastAugmentation;
  return static_cast<std::int16_t>(isAugmentation ? shortened : prn);
}
