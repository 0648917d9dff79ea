#include "map/chart/aid_labels.h"

#include <algorithm>
#include <span>

#include "map/chart_engine/util/texts.h"

namespace {

enum tIcon {
  kNone = 0,
  kRedWhiteBuoy = 3,
  kWestBuoy = 4,
  kSouthBuoy = 5,
  kYellowRedBuoy = 6,
  kEastBuoy = 7,
  kNorthBuoy = 8,
  kBlackWhiteBuoy = 9,
  kBlackBuoy = 10,
  kYellowBuoy = 11,
  kGreenBuoy = 12,
  kOrangeBuoy = 13,
  kRedBuoy = 14,
  kDanger = 15,
  kMooringBuoy = 16,
  kOtherAid = 17,
  kRacon = 18,
  kRangeLights = 19,
  kWhiteLight = 20,
  kGreenLight = 21,
  kRedLight = 22,
  kYellowLight = 23,
  kGreenBuoyAtNight = 27,
  kGreenLightAtNight = 28,
  kRedBuoyAtNight = 29,
  kRedLightAtNight = 30,
};

struct tWord {
  std::string_view letters;
  tIcon icon;
};

/** The first that fits counts. kWhiteLight stands for a light of any colour. */
constexpr tWord kMarks[] = {
    {"!", kDanger},         {"MB", kMooringBuoy}, {"TANK", kOtherAid},     {"ROT", kWhiteLight},
    {"RACON", kRacon},      {"G", kGreenBuoy},    {"R LTS", kRangeLights}, {"R TR", kRangeLights},
    {"LFL", kRedWhiteBuoy}, {"OR", kOrangeBuoy},  {"RW", kRedWhiteBuoy},   {"R", kRedBuoy},
    {"YBY", kWestBuoy},     {"YB", kSouthBuoy},   {"YR", kYellowRedBuoy},  {"Y", kYellowBuoy},
    {"BYB", kEastBuoy},     {"BRB", kDanger},     {"BY", kNorthBuoy},      {"BW", kBlackWhiteBuoy},
    {"B", kBlackBuoy}};
constexpr tWord kCharacters[] = {{"FL", kWhiteLight}, {"F", kWhiteLight},  {"ISO", kWhiteLight},
                                 {"Q", kWhiteLight},  {"VQ", kWhiteLight}, {"OC", kWhiteLight}};
constexpr tWord kLightColours[] = {
    {"W", kWhiteLight}, {"G", kGreenLight}, {"R", kRedLight}, {"Y", kYellowLight}};

bool IsBuoy(tIcon icon) {
  return (kRedWhiteBuoy <= icon && icon <= kRedBuoy) || icon == kMooringBuoy;
}

/** Takes a label apart from the left. Blanks before a word don't count. */
class tLabelReader {
 public:
  explicit tLabelReader(std::string_view text) : rest(text) {}

  bool Take(std::string_view letters) {
    rest.remove_prefix(std::min(rest.find_first_not_of(' '), rest.size()));
    if (!chart::StartsNoCase(rest, letters)) return false;
    rest.remove_prefix(letters.size());
    return true;
  }
  bool TakeOneOf(std::string_view letters) {
    return std::ranges::any_of(letters, [&](const char& letter) { return Take({&letter, 1}); });
  }
  tIcon Take(std::span<const tWord> words) {
    const auto word = std::ranges::find_if(words, [&](const tWord& w) { return Take(w.letters); });
    return word == words.end() ? kNone : word->icon;
  }
  void SkipToBracket() { rest.remove_prefix(std::min(rest.find(')'), rest.size() - 1) + 1); }

  tIcon TakeMark() {
    if (Take("LT MARKER")) {
      rest = {};
      return kWhiteLight;
    }
    if (!Take("MO")) return Take(kMarks);
    if (!Take("(")) return kNone;
    // Morse A is the light of safe water.
    const bool isSafeWater = Take("A");
    SkipToBracket();
    return isSafeWater ? kRedWhiteBuoy : kNone;
  }

 private:
  std::string_view rest;
};

}  // namespace

int IconOfAidLabel(std::string_view text, bool isOnLand) {
  tLabelReader label(text);
  label.TakeOneOf("0123456789");
  label.TakeOneOf("[(");
  tIcon mark = label.TakeMark();
  label.TakeOneOf("])");
  const bool hasCharacter = label.Take(kCharacters) != kNone;
  if (label.Take("(")) label.SkipToBracket();
  const tIcon colour = label.Take(kLightColours), light = std::max(colour, kWhiteLight);
  const bool isLit = hasCharacter || colour == kWhiteLight;

  if (isOnLand && IsBuoy(mark)) mark = kNone;
  if (mark == kWhiteLight || (mark == kNone && isLit)) return light;
  return mark == kNone ? kOtherAid : mark;
}

int NightIconOf(int icon) {
  switch (icon) {
    case kGreenBuoy:
      return kGreenBuoyAtNight;
    case kGreenLight:
      return kGreenLightAtNight;
    case kRedBuoy:
      return kRedBuoyAtNight;
    case kRedLight:
      return kRedLightAtNight;
    default:
      return icon;
  }
}
