#include "n2k/data/data_names.h"

#include <span>

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "n2k/data/data_types.h"
#include "n2k/devices/bus_data.h"

namespace {

struct tWord {
  const char* full;
  const char* abbreviated;
  /** Together with what is measured, where languages have a word of its own for it. */
  const char* whole = nullptr;
};

// By modifier. The last of each stands for all that follow.
constexpr tWord kSpeeds[] = {{"Ground", "GND"},
                             {"Water", "WTR"},
                             {"Pitot", "PTT"},
                             {"Closing", "CLS"},
                             {"Average", "AVG"},
                             {"Maximum", "MAX"},
                             {"Wind", "WND", "Wind Speed"},
                             {"Unknown", "UKN"}};
constexpr tWord kPressures[] = {{"Atmospheric", "ATM"}, {"Barometric", "BAR"}, {"Boost", "BST"},
                                {"Oil", "OIL"},         {"Water", "WTR"},      {"Fuel", "FUL"},
                                {"Manifold", "MAN"},    {"Water", "WTR"},      {"Unknown", "UKN"}};
constexpr tWord kFluids[] = {{"Fuel", "FUL"},      {"Water", "WTR"}, {"Gray Water", "GRW"},
                             {"Live Well", "LVW"}, {"Oil", "OIL"},   {"Black Water", "BKW"},
                             {"Unknown", "UKN"}};
constexpr tWord kHumidities[] = {{"Inside", "IND"}, {"Outside", "OUT"}, {"", ""}};
constexpr tWord kPlaces[] = {{"Water", "WTR"},          {"Outside", "OUT"},
                             {"Inside", "IND"},         {"Engine Room", "ENR"},
                             {"Cabin", "CAB"},          {"Live Well", "LVW"},
                             {"Bait Well", "BTW"},      {"Refrigeration", "RFG"},
                             {"Heating System", "HTS"}, {"Temperature", "TMP"}};
constexpr int kNamedPlaces = 9;
/** From kEngineTemperature on. */
constexpr tWord kMachinery[] = {
    {"Engine", "ENG"}, {"Intake", "INT"}, {"Oil", "OIL"}, {"Battery", "BAT"}};

std::span<const tWord> WordsOf(int type) {
  // clang-format off
  switch (type) {
    case kSpeedData:       return kSpeeds;
    case kTemperatureData: return kPlaces;
    case kPressureData:    return kPressures;
    case kLevelData:
    case kCapacityData:    return kFluids;
    case kHumidityData:    return kHumidities;
    default:               return {};
  }
  // clang-format on
}

const tWord* WordOf(const tDataIdent& item) {
  const std::size_t modifier = item.datamodifier;
  if (item.datatype == kTemperatureData && modifier >= kEngineTemperature) {
    return modifier <= kBatteryTemperature ? &kMachinery[modifier - kEngineTemperature] : nullptr;
  }
  const auto words = WordsOf(item.datatype);
  return words.empty() ? nullptr : &words[std::min(modifier, words.size() - 1)];
}

/** "Water Temp". Languages differ in which comes first. */
tString WithModifier(const tDataIdent& item, const tString& what, tLanguage language = gLanguage) {
  const tWord* word = WordOf(item);
  if (!word || !*word->full) return GetModifierText(item) + what;
  if (word->whole) return Tr(word->whole, language);
  if (what.IsEmpty()) return Tr(word->full, language) + " ";
  tString text = Tr(std::string(word->full) + " %s", language);
  const int at = text.FindString("%s");
  if (at < 0) return text;  // as a language file has it
  text.Delete(at, at + 1);
  text.Insert(at, what);
  return text;
}

/** "Temperature 3" needs no "Temp". */
bool IsNumberedTemperature(const tDataIdent& item) {
  return item.datatype == kTemperatureData && item.datamodifier >= kNamedPlaces &&
         item.datamodifier < kEngineTemperature;
}

/** How many the boat has of what the reading tells about: engines, tanks, or nothing like it. */
int LikeCount(const tDataIdent& item) {
  const tSubject subject = SubjectOf(item);
  const bool isLevel = subject == tSubject::Tank;
  // Each engine has its own oil.
  const bool isOfEngine =
      subject == tSubject::Engine || (isLevel && item.datamodifier == kOilFluid);
  if (!isOfEngine && !(isLevel && item.datamodifier == kFuelFluid)) return 0;
  const tVesselLayout layout = BusData()->fuel.Layout();
  return isOfEngine ? layout.Engines() : layout.Tanks();
}

/** "5" of "Temperature 5". */
tString KindNumber(const tDataIdent& item) {
  constexpr int kFirstNumbered = 9;
  const bool isNumbered = item.datatype == kSpeedData || item.datatype == kPressureData;
  if (!isNumbered && !IsNumberedTemperature(item)) return {};
  const int first = isNumbered ? kFirstNumbered : int{kFirstNumberedTemperature};
  return item.datamodifier < first ? tString() : IntText(item.datamodifier - first + 1);
}

/** A water tank, a battery or a rudder has no place of its own, but a number, as soon as there is another
 *  one. A new sensor has none until it is set up. */
bool IsOneOfSeveral(const tDataIdent& item) {
  if (item.datainstance == tDataIdent::kAnyOne) return false;
  const int type = item.datatype == kCapacityData ? int{kLevelData} : item.datatype;
  const auto isAnother = [&](const tDataValue& value) {
    return value.ident.datatype == type && value.ident.datamodifier == item.datamodifier &&
           value.ident.datainstance != item.datainstance;
  };
  const auto bus = BusData();
  return std::ranges::any_of(bus->devices, [&](const tN2kDevice& device) {
    return std::ranges::any_of(device.values, isAnother);
  });
}

}  // namespace

tString GetModifierText(const tDataIdent& item, bool abbreviated) {
  const tWord* word = WordOf(item);
  if (!word) return {};
  return abbreviated ? tString(":") + word->abbreviated : tString(word->full) + " ";
}

int LastNamedModifier(int type) {
  if (type == kTemperatureData) return kBatteryTemperature;
  return std::max(static_cast<int>(WordsOf(type).size()) - 1, 0);
}

tString GetInstanceLabel(const tDataIdent& item, bool abbreviated) {
  if (item.datatype == kSecondDepthData) return ": 50kHz";
  const tString kind = KindNumber(item);
  const int count = LikeCount(item);
  const auto place = PlaceOfInstance(item.datainstance, count);
  if (!place && IsOneOfSeveral(item)) {
    return kind + (kind.IsEmpty() ? " " : " : ") + IntText(item.datainstance + 1);
  }
  if (count < 2 || !place) return kind;
  return abbreviated ? PlaceMark(*place) : " : " + PlaceLabel(*place);
}

tString GetDataKindName(const tDataIdent& item, tLanguage language) {
  const bool saysAll = IsNumberedTemperature(item);
  const tString what = saysAll ? tString() : Tr(DataTypeInfo(item.datatype).name, language);
  return WithModifier(item, what, language);
}

tString GetDataDisplayName(const tDataIdent& item, bool abbreviated) {
  if (!abbreviated) return GetDataKindName(item) + GetInstanceLabel(item);
  const tString what =
      IsNumberedTemperature(item) ? tString() : Tr(DataTypeInfo(item.datatype).abbreviation);
  return what + GetModifierText(item, true) + GetInstanceLabel(item, true);
}

tString GetDataDisplayName(const tDataValue& value, bool abbreviated) {
  if (value.Has(tDataIdent::kOwnText) && !value.text.IsEmpty()) return value.text;
  return GetDataDisplayName(value.ident, abbreviated);
}

tString GetDataHelpText(const tDataIdent& item) {
  constexpr int kSecondPlug = 11;
  const bool saysAll = item.datatype == kTemperatureData || item.datamodifier == kSecondPlug;
  const tString what = saysAll ? tString() : Tr(DataTypeInfo(item.datatype).description);
  return WithModifier(item, what) + GetInstanceLabel(item);
}

const char* FluidName(int fluid) { return WordOf(DataIdent(kLevelData, fluid))->full; }

const char* TemperaturePlaceName(int place) {
  return place >= 0 && place < kNamedPlaces ? kPlaces[place].full : nullptr;
}
