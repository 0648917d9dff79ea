#include "make_map/town/countries.h"

#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace mapmaker {
namespace {

std::map<std::string, std::string> ReadNames() {
  const std::string path = "/usr/share/iso-codes/json/iso_3166-1.json";
  std::ifstream file(path);
  if (!file) throw std::runtime_error("cannot read " + path + " (iso-codes)");
  const nlohmann::json table = nlohmann::json::parse(file);
  std::map<std::string, std::string> names;
  for (const nlohmann::json& country : table.at("3166-1")) {
    const char* usual = country.contains("common_name") ? "common_name" : "name";
    names[country.at("alpha_2").get<std::string>()] = country.at(usual).get<std::string>();
  }
  names["US"] = "USA";
  return names;
}

}  // namespace

std::string CountryName(const std::string& code) {
  if (code.size() != 2) return code;
  static const std::map<std::string, std::string> names = ReadNames();
  const auto found = names.find(code);
  return found == names.end() ? code : found->second;
}

}  // namespace mapmaker
