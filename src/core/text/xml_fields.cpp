#include "core/text/xml_fields.h"

#include <algorithm>
#include <charconv>

void tXmlWriter::Open(std::string_view name) { document.append("<").append(name).append(">\n"); }

void tXmlWriter::Close(std::string_view name) { document.append("</").append(name).append(">\n"); }

void tXmlWriter::Text(std::string_view name, std::string_view text) {
  document.append("<").append(name).append(">");
  for (const char c : text) {
    const char* entity = c == '<' ? "&lt;" : c == '>' ? "&gt;" : c == '&' ? "&amp;" : nullptr;
    entity ? document.append(entity) : document.append(1, c);
  }
  Close(name);
}

void tXmlWriter::Numbers(std::string_view name, std::initializer_list<int> numbers) {
  std::string text;
  for (const int number : numbers) {
    if (!text.empty()) text += ',';
    text += std::to_string(number);
  }
  Text(name, text);
}

int LeadingNumber(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t+"), text.size()));
  int number = 0;
  std::from_chars(text.data(), text.data() + text.size(), number);
  return number;
}
