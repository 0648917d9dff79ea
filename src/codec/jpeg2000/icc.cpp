#include <algorithm>
#include <string_view>

#include "codec/jpeg2000/failure.h"
#include "codec/jpeg2000/file.h"

namespace {

struct tIccSpace {
  std::string_view name;
  uint32_t channels;
};

constexpr tIccSpace kSpaces[] = {
    {"GRAY", 1}, {"XYZ ", 3}, {"Lab ", 3}, {"Luv ", 3}, {"YCbr", 3}, {"Yxy ", 3},
    {"RGB ", 3}, {"HSV ", 3}, {"HLS ", 3}, {"CMY ", 3}, {"CMYK", 4},
};

constexpr uint32_t kHeaderSize = 128;

}  // namespace

tJ2kIccUse J2kAnalyseIcc(const tJ2kVector<uint8_t>& profile) {
  const std::string_view text(reinterpret_cast<const char*>(profile.data()), profile.size());
  const auto number = [&](std::size_t at) { return J2kNumber(&profile[at]); };
  const auto check = [](bool condition) { J2kRequire(condition, kJ2kBadIccProfile); };
  check(profile.size() >= kHeaderSize && number(0) <= profile.size());

  bool isRestricted = text.substr(12, 4) == "scnr";
  const std::string_view space = text.substr(16, 4);
  uint32_t channels = 0;
  for (const tIccSpace& known : kSpaces) {
    if (known.name == space) channels = known.channels;
  }
  if (space.substr(1) == "CLR") {
    constexpr std::string_view kDigits = "23456789ABCDEF";
    const std::size_t digit = kDigits.find(space[0]);
    if (digit != kDigits.npos) channels = static_cast<uint32_t>(digit + 2);
    isRestricted = false;
  }
  check(channels > 0);
  if (space == "CMYK") isRestricted = false;
  const std::string_view connection = text.substr(20, 4);
  check(connection == "XYZ " || connection == "Lab ");
  if (connection == "Lab ") isRestricted = false;
  check(text.substr(36, 4) == "acsp");

  if (isRestricted) {
    check(profile.size() >= kHeaderSize + 4);
    const uint64_t tags = number(kHeaderSize);
    check(profile.size() >= kHeaderSize + 4 + 12 * tags);
    const auto has = [&](std::string_view tag) {
      for (uint64_t i = 0; i < tags; ++i) {
        if (text.substr(kHeaderSize + 4 + 12 * i, 4) == tag) return true;
      }
      return false;
    };
    constexpr std::string_view kColourTags[] = {"rTRC", "gTRC", "bTRC", "rXYZ", "gXYZ", "bXYZ"};
    isRestricted = channels == 1 ? has("kTRC")
                                 : std::all_of(std::begin(kColourTags), std::end(kColourTags), has);
  }
  const bool isPlain = space == "GRAY" || space == "RGB " || space == "YCbr";
  return {isRestricted, isPlain, channels};
}
