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
    // Greek
    {"A", U"ΑΆ"}, {"a", U"αά"}, {"V", U"Β"}, {"v", U"β"}, {"G", U"Γ"}, {"g", U"γ"}, {"D", U"Δ"},
    {"d", U"δ"}, {"E", U"ΕΈ"}, {"e", U"εέ"}, {"Z", U"Ζ"}, {"z", U"ζ"}, {"I", U"ΗΉΙΊΪ"},
    {"i", U"ηήιίϊΐ"}, {"Th", U"Θ"}, {"th", U"θ"}, {"K", U"Κ"}, {"k", U"κ"}, {"L", U"Λ"},
    {"l", U"λ"}, {"M", U"Μ"}, {"m", U"μ"}, {"N", U"Ν"}, {"n", U"ν"}, {"X", U"Ξ"}, {"x", U"ξ"},
    {"O", U"ΟΌΩΏ"}, {"o", U"οόωώ"}, {"P", U"Π"}, {"p", U"π"}, {"R", U"Ρ"}, {"r", U"ρ"}, {"S", U"Σ"},
    {"s", U"σς"}, {"T", U"Τ"}, {"t", U"τ"}, {"Y", U"ΥΎΫ"}, {"y", U"υύϋΰ"}, {"F", U"Φ"}, {"f", U"φ"},
    {"Ch", U"Χ"}, {"ch", U"χ"}, {"Ps", U"Ψ"}, {"ps", U"ψ"},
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
