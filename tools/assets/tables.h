#pragma once

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>

/** Ends the build with a reason. */
[[noreturn]] inline void Fail(const std::string& why) {
  std::fprintf(stderr, "%s\n", why.c_str());
  std::exit(1);
}

/** The rows of a tab-separated table with `columns` fields each. Lines that begin with # are notes.
 */
inline std::vector<std::vector<std::string>> ReadTable(const std::string& path, size_t columns) {
  std::ifstream file(path);
  if (!file) Fail(path + " can't be read");
  std::vector<std::vector<std::string>> rows;
  for (std::string line; std::getline(file, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::vector<std::string> fields;
    std::istringstream rest(line);
    for (std::string field; std::getline(rest, field, '\t');) fields.push_back(field);
    if (fields.size() != columns) Fail(path + ": " + line);
    rows.push_back(fields);
  }
  return rows;
}

inline void WriteFile(const std::string& path, const std::vector<uint8_t>& data) {
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(data.data()), std::streamsize(data.size()));
  if (!file.flush()) Fail(path + " can't be written");
}
