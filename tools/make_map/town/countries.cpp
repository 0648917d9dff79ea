#include "make_map/town/countries.h"

#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace mapmaker {
namespace {

using tTexts = std::map<std::string, std::string>;

/** Of the standard ISO 3166. */
nlohmann::json ReadPart(const std::string& part) {
  const std::string path = "/usr/share/iso-codes/json/iso_" + part + ".json";
  std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot read " + path + " (iso-codes)");
  return nlohmann::json::parse(file).at(part);
}

tTexts ReadNames() {
  tTexts names;
  for (const nlohmann::json& country : ReadPart("3166-1")) {
    const char* usual = country.contains("common_name") ? "common_name" : "name";
    names[country.at("alpha_2").get<std::string>()] = country.at(usual).get<std::string>();
  }
  names["US"] = "USA";
  return names;
}

tTexts ReadStateCodes() {
  tTexts codes;
  for (const nlohmann::json& region : ReadPart("3166-2")) {
    const std::string code = region.at("code").get<std::string>();
    // Without the district of "Washington, D.C.", whose name says it.
    const bool isState = code.starts_with("US-") && region.at("type") == "State";
    if (isState) codes[region.at("name").get<std::string>()] = code.substr(3);
  }
  return codes;
}

}  // namespace

std::string CountryName(const std::string& code) {
  if (code.size() != 2) return code;
  static const tTexts names = ReadNames();
  const auto found = names.find(code);
  return found == names.end() ? code : found->second;
}

std::string StateCode(const std::string& name) {
  static const tTexts codes = ReadStateCodes();
  const auto found = codes.find(name);
  return found == codes.end() ? "" : found->second;
}

}  // namespace mapmaker
