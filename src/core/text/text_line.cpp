#include "core/text/text_line.h"

#include <algorithm>

std::string_view ReadTextLine(std::string_view& text) {
  constexpr std::string_view kLineEnds = "\r\n";
  const std::string_view line = text.substr(0, text.find_first_of(kLineEnds));
  text.remove_prefix(line.size());
  text.remove_prefix(std::min(text.find_first_not_of(kLineEnds), text.size()));
  return line;
}

std::string ReadCsvField(std::string_view& line) {
  const bool quoted = line.starts_with('"');
  std::string field;
  std::size_t i = quoted ? 1 : 0;
  for (; i < line.size(); ++i) {
    if (line[i] == '"') {
      if (++i >= line.size() || (quoted && line[i] == ',')) break;
    } else if (line[i] == ',' && !quoted) {
      break;
    }
    field += line[i];
  }
  line.remove_prefix(std::min(i + 1, line.size()));
  return field;
}
