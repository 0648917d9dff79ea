#include "core/text/plain_letters.h"

namespace {

struct tStandIn {
  std::string_view plain;
  std::u32string_view letters;
};
// clang-format off
constexpr tStandIn kStandIns[] = {
    {"'", U"‘’‚‛ʻʼ′"}, {"\"", U"“”„‟″"}, {"-", U"‐‑‒–—―−•"}, {"...", U"…"}, {"No", U"№"},
    {" ", U"\u2002\u2003\u2009\u202F"}, {"", U"\u200B\u200C\u200D\u200E\u200F\uFEFF™"},
    {"A", U"ĀĂĄẠẢẤẦẨẪẬẮẰẲẴẶ"}, {"a", U"āăąạảấầẩẫậắằẳẵặ"}, {"C", U"ĆĈĊČ"}, {"c", U"ćĉċč"},
    {"D", U"ĎĐ"}, {"d", U"ďđ"}, {"E", U"ĒĔĖĘĚẸẺẼẾỀỂỄỆƏЄ"}, {"e", U"ēĕėęěẹẻẽếềểễệəє"},
    {"G", U"ĜĞĠĢ"}, {"g", U"ĝğġģ"}, {"H", U"ĤĦ"}, {"h", U"ĥħ"}, {"I", U"ĨĪĬĮİỈỊІЇ"},
    {"i", U"ĩīĭįỉịıії"}, {"J", U"ĴЈ"}, {"j", U"ĵј"}, {"K", U"Ķ"}, {"k", U"ķ"}, {"L", U"ĹĻĽĿŁ"},
    {"l", U"ĺļľŀł"}, {"N", U"ŃŅŇŊ"}, {"n", U"ńņňŋ"}, {"O", U"ŌŎŐƠỌỎỐỒỔỖỘỚỜỞỠỢ"},
    {"o", U"ōŏőơọỏốồổỗộớờởỡợ"}, {"OE", U"Œ"}, {"oe", U"œ"}, {"R", U"ŔŖŘ"}, {"r", U"ŕŗř"},
    {"S", U"ŚŜŞŠȘ"}, {"s", U"śŝşšș"}, {"T", U"ŢŤȚŦ"}, {"t", U"ţťțŧ"}, {"U", U"ŨŪŬŮŰŲƯỤỦỨỪỬỮỰ"},
    {"u", U"ũūŭůűųưụủứừửữự"}, {"W", U"Ŵ"}, {"w", U"ŵ"}, {"Y", U"ŶŸỲỴỶỸ"}, {"y", U"ŷỳỵỷỹ"},
    {"Z", U"ŹŻŽ"}, {"z", U"źżž"},
};
// clang-format on

}  // namespace

std::string_view PlainLetters(char32_t codePoint) {
  constexpr char32_t kFirstAccent = 0x300, kLastAccent = 0x36F;
  if (codePoint >= kFirstAccent && codePoint <= kLastAccent) return "";
  for (const auto& [plain, letters] : kStandIns) {
    if (letters.find(codePoint) != letters.npos) return plain;
  }
  return "?";
}
