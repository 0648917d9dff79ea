#include "make_chart/shapes/aids.h"

#include <sstream>

namespace chartmaker {
namespace {

struct tRhythm {
  int value;  // of LITCHR
  std::string_view text, legacy;
};
constexpr tRhythm kRhythms[] = {
    {1, "F", "F"},       {2, "Fl", "FL"},      {3, "LFl", "FL"},     {4, "Q", "Q"},
    {5, "VQ", "VQ"},     {6, "UQ", "VQ"},      {7, "Iso", "ISO"},    {8, "Oc", "OC"},
    {9, "IQ", "Q"},      {10, "IVQ", "VQ"},    {11, "IUQ", "VQ"},    {12, "Mo", "FL"},
    {13, "FFl", "FL"},   {14, "Fl+LFl", "FL"}, {15, "Oc+Fl", "OC"},  {16, "FLFl", "FL"},
    {17, "Al.Oc", "OC"}, {18, "Al.LFl", "FL"}, {19, "Al.Fl", "FL"},  {20, "Al", "FL"},
    {25, "Q+LFl", "Q"},  {26, "VQ+LFl", "VQ"}, {27, "UQ+LFl", "VQ"}, {28, "Al", "FL"},
    {29, "Al.FFl", "FL"}};

/** By the value of COLOUR. */
constexpr std::string_view kColours[] = {"",   "W",  "B",  "R",  "G",  "Bu", "Y",
                                         "Gy", "Br", "Am", "Vi", "Or", "Mg", "Pk"};

void Append(std::string& text, std::string_view word) {
  if (!text.empty() && !word.empty()) text += ' ';
  text += word;
}

std::string Figure(const tAttributes& attributes, std::string_view acronym, const char* unit) {
  std::ostringstream text;
  if (const auto number = attributes.Number(acronym)) text << *number << unit;
  return text.str();
}

std::string Colours(const tAttributes& attributes) {
  std::string text;
  for (const double colour : attributes.List("COLOUR")) {
    if (colour >= 0 && colour < std::size(kColours)) text += kColours[static_cast<int>(colour)];
  }
  return text;
}

tRhythm RhythmOf(const tAttributes& light) {
  const auto found = std::ranges::find(kRhythms, light.Number("LITCHR"), &tRhythm::value);
  return found == std::end(kRhythms) ? tRhythm{0, "Lt", "F"} : *found;
}

/** Of those of "()(3)", which a fixed light with flashes has, the first that is not empty. Single
 *  flashes need no mention. */
std::string WithGroup(std::string rhythm, const tAttributes& light) {
  std::string groups = light.Text("SIGGRP");
  while (groups.starts_with("()")) groups.erase(0, 2);
  const std::string first = groups.substr(0, groups.find(')') + 1);
  if (first.size() > 2 && first != "(1)")
    rhythm.insert(std::min(rhythm.find('+'), rhythm.size()), first);
  return rhythm;
}

std::string ShortCharacter(const tAttributes& light, const std::string& colours) {
  std::string text = WithGroup(std::string(RhythmOf(light).text), light);
  if (colours != "W") Append(text, colours);
  Append(text, Figure(light, "SIGPER", "s"));
  return text;
}

bool IsLight(const tFeature& part) { return part.kind == "LIGHTS"; }
bool IsBuoy(const tFeature& part) { return part.kind.starts_with("BOY"); }
bool IsStructure(const tFeature& part) {
  return IsBuoy(part) || part.kind.starts_with("BCN") || part.kind.starts_with("LIT");
}

/** The "1AH" of "Annapolis Harbor Channel Light 1AH". */
std::string NumberOf(const tFeature& structure) {
  constexpr size_t kLongest = 4;
  const std::string name = structure.attributes.Text("OBJNAM");
  const std::string word = name.substr(name.rfind(' ') + 1);
  const auto isPlain = [](unsigned char c) { return std::isdigit(c) || std::isupper(c); };
  return word.size() <= kLongest && std::ranges::all_of(word, isPlain) ? word : "";
}

/** The one that reaches farthest, which is what one looks for at sea; null if none is lit. */
const tFeature* MainLight(const std::vector<tFeature>& parts) {
  const tFeature* best = nullptr;
  const auto miles = [](const tFeature& light) {
    return light.attributes.Number("VALNMR").value_or(0);
  };
  for (const tFeature& part : parts) {
    if (IsLight(part) && (!best || miles(part) > miles(*best))) best = &part;
  }
  return best;
}

/** Of all sectors of a light: "WRG". Another light below it has a character of its own. */
std::string LightColours(const std::vector<tFeature>& parts, const tAttributes& light) {
  std::string all;
  for (const tFeature& part : parts) {
    const auto isLike = [&](std::string_view acronym) {
      return part.attributes.Text(acronym) == light.Text(acronym);
    };
    const std::string colours = Colours(part.attributes);
    if (IsLight(part) && isLike("LITCHR") && isLike("SIGGRP") && isLike("SIGPER") &&
        all.find(colours) == std::string::npos)
      all += colours;
  }
  return all;
}

std::string LegacyMark(const tFeature& structure) {
  constexpr std::string_view kKnown[] = {"G",  "R",  "Y",   "B",   "RW", "BW",
                                         "BY", "YB", "BYB", "YBY", "YR", "BRB"};
  const std::string colours = Colours(structure.attributes);
  if (std::ranges::count(kKnown, colours)) return colours;
  if (colours.find("Or") != std::string::npos) return "OR";
  if (colours == "WR") return "RW";
  // A junction mark counts as what its top band says.
  if (colours.starts_with("RG") || colours.starts_with("GR")) return colours.substr(0, 1);
  return "B";
}

}  // namespace

std::string LightCharacter(const tAttributes& light) {
  std::string text = ShortCharacter(light, Colours(light));
  Append(text, Figure(light, "HEIGHT", "m"));
  Append(text, Figure(light, "VALNMR", "M"));
  return text;
}

std::string tAid::Label() const {
  std::string text;
  if (const std::string number = NumberOf(parts[0]); !number.empty()) {
    if (IsBuoy(parts[0])) text = Colours(parts[0].attributes);
    Append(text, '"' + number + '"');
  }
  if (const tFeature* light = MainLight(parts))
    Append(text, ShortCharacter(light->attributes, LightColours(parts, light->attributes)));
  return text;
}

std::string tAid::LegacyText() const {
  const tFeature* light = MainLight(parts);
  std::string text;
  if (IsBuoy(parts[0]) || (IsStructure(parts[0]) && !light)) text = LegacyMark(parts[0]);
  if (light) {
    Append(text, WithGroup(std::string(RhythmOf(light->attributes).legacy), light->attributes));
    const std::string colours = LightColours(parts, light->attributes);
    const bool isKnown = !colours.empty() && colours.find_first_not_of("WRGY") == colours.npos;
    Append(text, isKnown ? colours : "W");
    Append(text, Figure(light->attributes, "SIGPER", "S"));
  }
  if (text.empty()) return parts[0].kind == "RTPBCN" ? "RACON" : "";
  Append(text, NumberOf(parts[0]));
  return text;
}

std::vector<tAid> AidsOf(const tMap& map) {
  std::map<tPoint, tAid> places;
  for (tFeature feature : map.features) {
    if (feature.shape != tShape::Point || feature.Group() != chart::tGroup::Aids) continue;
    if (!map.bounds.Contains(feature.Place())) continue;
    if (IsLight(feature)) feature.attributes.emplace("abrchr", LightCharacter(feature.attributes));
    places[feature.Place()].parts.push_back(feature);
  }
  std::vector<tAid> aids;
  for (auto& [place, aid] : places) {
    std::ranges::stable_sort(aid.parts, {}, [](const tFeature& part) {
      return IsStructure(part) ? 0 : IsLight(part) ? 2 : 1;
    });
    aids.push_back(std::move(aid));
  }
  return aids;
}

}  // namespace chartmaker
