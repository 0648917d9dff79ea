#include "host/ini_file.h"

#include <strings.h>

#include <cerrno>
#include <charconv>
#include <cstdio>
#include <fstream>
#include <string_view>
#include <vector>

namespace host {
namespace {

std::string_view Trim(std::string_view text) {
  const auto start = text.find_first_not_of(" \t\r");
  if (start == text.npos) return {};
  return text.substr(start, text.find_last_not_of(" \t\r") - start + 1);
}

bool SameName(std::string_view a, std::string_view b) {
  return a.size() == b.size() && strncasecmp(a.data(), b.data(), a.size()) == 0;
}

/** None of a file that is missing, nothing when one cannot be read whole. */
std::optional<std::vector<std::string>> ReadLines(const std::string& file) {
  std::vector<std::string> lines;
  std::ifstream in(file);
  if (!in) return errno == ENOENT ? std::optional(lines) : std::nullopt;
  for (std::string line; std::getline(in, line);) lines.push_back(line);
  return in.bad() ? std::nullopt : std::optional(lines);
}

/** Where a key stands, or where it would go. */
struct tPlace {
  bool hasSection = false;
  bool hasKey = false;
  std::size_t line = 0;
  std::string_view value;
};

tPlace Find(const std::vector<std::string>& lines, std::string_view section, std::string_view key) {
  tPlace place;
  bool inside = false;
  for (std::size_t i = 0; i < lines.size(); ++i) {
    const std::string_view line = Trim(lines[i]);
    if (line.starts_with('[') && line.ends_with(']')) {
      inside = SameName(Trim(line.substr(1, line.size() - 2)), section);
      if (inside) place = {true, false, i + 1, {}};
    } else if (inside && !line.empty()) {
      const auto equals = line.find('=');
      if (equals != line.npos && SameName(Trim(line.substr(0, equals)), key)) {
        return {true, true, i, Trim(line.substr(equals + 1))};
      }
      place.line = i + 1;
    }
  }
  return place;
}

}  // namespace

std::optional<std::string> ReadIni(const std::string& file, const std::string& section,
                                   const std::string& key) {
  const auto lines = ReadLines(file).value_or(std::vector<std::string>());
  const tPlace place = Find(lines, section, key);
  if (!place.hasKey) return std::nullopt;
  return std::string(place.value);
}

std::optional<int> ReadIniNumber(const std::string& file, const std::string& section,
                                 const std::string& key) {
  const std::string text = ReadIni(file, section, key).value_or("");
  int number = 0;
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, number);
  if (read.ec != std::errc() || read.ptr != end) return std::nullopt;
  return number;
}

bool WriteIni(const std::string& file, const std::string& section, const std::string& key,
              const std::string& value) {
  auto read = ReadLines(file);
  if (!read) return false;
  auto& lines = *read;
  const tPlace place = Find(lines, section, key);
  const std::string line = key + "=" + value;
  if (place.hasKey) {
    lines[place.line] = line;
  } else if (place.hasSection) {
    lines.insert(lines.begin() + static_cast<std::ptrdiff_t>(place.line), line);
  } else {
    lines.push_back("[" + section + "]");
    lines.push_back(line);
  }

  const std::string fresh = file + ".new";
  std::ofstream out(fresh, std::ios::trunc);
  for (auto& kept : lines) out << kept << '\n';
  out.close();
  return out && std::rename(fresh.c_str(), file.c_str()) == 0;
}

}  // namespace host
