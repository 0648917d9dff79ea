#include "make_map/town/osm_tags.h"

#include <charconv>

#include "make_map/writer/text.h"

namespace mapmaker {
namespace {

std::string_view TakeUpTo(std::string_view& text, char mark) {
  const std::string_view taken = text.substr(0, text.find(mark));
  text.remove_prefix(std::min(text.size(), taken.size() + 1));
  return taken;
}

/** Several values stand in one tag with semicolons between them. */
std::string AsList(std::string_view values) {
  std::string list;
  while (!values.empty()) {
    const std::string_view value = TakeUpTo(values, ';');
    if (!value.empty()) list.append(list.empty() ? "" : ", ").append(value);
  }
  return list;
}

}  // namespace

void tOsmTags::Add(const char* key, const char* value) {
  if (key && value) tags.emplace(key, value);
}

std::string tOsmTags::operator[](const std::string& key) const {
  const auto found = tags.find(key);
  return found == tags.end() ? "" : found->second;
}

bool tOsmTags::Fit(std::string_view pattern) const {
  while (!pattern.empty()) {
    std::string_view all = TakeUpTo(pattern, ' ');
    bool fits = true;
    while (fits && !all.empty()) fits = HasOneOf(TakeUpTo(all, '&'));
    if (fits) return true;
  }
  return false;
}

bool tOsmTags::HasOneOf(std::string_view values) const {
  const auto tag = tags.find(TakeUpTo(values, '='));
  while (tag != tags.end() && !values.empty()) {
    const std::string_view value = TakeUpTo(values, ',');
    if (value == "*" ? tag->second != "no" : value == tag->second) return true;
  }
  return false;
}

std::string tOsmTags::Name() const {
  for (const char* key : {"name", "name:en", "int_name", "brand"}) {
    const std::string name = (*this)[key];
    if (!name.empty() && CanBeShown(name)) return name;
  }
  return "";
}

std::string tOsmTags::Route() const {
  std::string route = (*this)["ref"];
  route = route.substr(0, route.find(';'));
  if (route.starts_with("I ")) route[1] = '-';
  return route;
}

int tOsmTags::Number(const std::string& key) const {
  const std::string text = (*this)[key];
  int number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}

tPlace tOsmTags::Place() const {
  const tOsmTags& tag = *this;
  return {tag["addr:city"], "", tag["addr:state"], tag["addr:country"], tag["addr:postcode"]};
}

int tOsmTags::HouseNumber() const {
  constexpr int kHighest = 999999;
  const int number = Number("addr:housenumber");
  return number > 0 && number <= kHighest ? number : 0;
}

int tOsmTags::People() const {
  constexpr std::pair<const char*, int> kUsual[] = {
      {"city", 100000}, {"town", 10000}, {"village", 1000}};
  for (const auto& [kind, people] : kUsual) {
    if ((*this)["place"] != kind) continue;
    const int counted = Number("population");
    return counted > 0 ? counted : people;
  }
  return 0;
}

std::string tOsmTags::AddressLine(const std::string& street, bool numberFirst) const {
  const std::string number = (*this)["addr:housenumber"];
  if (street.empty() || number.empty() || !CanBeShown(number)) return street;
  return numberFirst ? number + ' ' + street : street + ' ' + number;
}

std::string tOsmTags::Phone() const {
  return AsList(tags.contains("phone") ? (*this)["phone"] : (*this)["contact:phone"]);
}

std::string tOsmTags::ExitLeadsTo() const {
  std::string signs;
  for (const char* key : {"exit_to", "destination:ref", "destination:street", "destination"}) {
    signs += (*this)[key] + ';';
  }
  signs = AsList(signs);
  return !signs.empty() && CanBeShown(signs) ? signs : Name();
}

std::vector<std::string> tOsmTags::Amenities() const {
  std::vector<std::string> lines{AsList((*this)["cuisine"]), (*this)["opening_hours"], Phone()};
  std::erase_if(lines, [](const std::string& line) { return line.empty() || !CanBeShown(line); });
  return lines;
}

}  // namespace mapmaker
