#include "core/text/text_line.h"

#include <algorithm>

#include "core/text/utf8.h"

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

tString FieldText(std::string_view bytes) {
  if (bytes.find("|1|") != bytes.npos) return tString::FromMarkupText(bytes);
  for (std::string_view rest = bytes; !rest.empty();) {
    const std::string_view before = rest;
    const bool isAscii = TakeCodePoint(rest) < 0x80;
    if (!isAscii && before.size() - rest.size() == 1) return tString::FromMarkupText(bytes);
  }
  return tString(bytes);
}
