#include "storage/fat/fat_names.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

#include "core/text/letter_case.h"
#include "core/text/utf8.h"

namespace {

constexpr size_t kBase = 8;
constexpr size_t kMaxLongName = 255;
constexpr std::string_view kNeverInNames = "\"*/:<>?\\|";

char Upper(char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; }

bool IsNameCharacter(char32_t c) {
  return c >= ' ' && (c > 0x7F || kNeverInNames.find(char(c)) == std::string_view::npos);
}

constexpr bool IsSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xE000; }

/** Puts up to `size` characters of `text` into a field of a short name. False when something of it
 *  is lost there. Old systems put the letters of ISO 8859-1 there too. */
bool FillField(char* field, size_t size, std::string_view text) {
  size_t used = 0, room = size, letters = 0;
  bool fits = true;
  for (; !text.empty(); letters++) {
    const char32_t letter = TakeCodePoint(text);
    fits &= letter != ' ' && letter <= 0xFF;
    if (letter == ' ' || used == room) continue;
    field[used++] = letter <= 0xFF ? Upper(char(letter)) : '_';
    if (letter == '*') room = used;
  }
  return fits && letters <= size;
}

std::string_view TrimEnd(std::string_view text, std::string_view what) {
  return text.substr(0, text.find_last_not_of(what) + 1);
}

/** '*' stands for the rest of the field, '?' for any character. */
bool FieldMatches(std::string_view pattern, std::string_view field) {
  for (size_t i = 0; i < field.size(); i++) {
    if (pattern[i] == '*') return true;
    if (pattern[i] != '?' && Upper(pattern[i]) != Upper(field[i])) return false;
  }
  return true;
}

/** '*' stands for all up to the next '.', or for the rest when it ends the pattern. */
bool LongMatches(std::string_view pattern, std::string_view text) {
  while (!pattern.empty()) {
    if (pattern[0] == '*') {
      const size_t dot = pattern.find('.');
      if (dot == std::string_view::npos) return true;
      pattern.remove_prefix(dot);
      // The extension is what follows the name's last dot, as for short names.
      const bool isLast = pattern.find('.', 1) == std::string_view::npos;
      const size_t found = isLast ? text.rfind('.') : text.find('.');
      if (found == std::string_view::npos) return pattern == ".*";
      text.remove_prefix(found);
      continue;
    }
    if (text.empty()) return false;
    const char32_t wanted = TakeCodePoint(pattern);
    const char32_t letter = TakeCodePoint(text);
    if (wanted != '?' && CapitalOf(wanted) != CapitalOf(letter)) return false;
  }
  return text.empty();
}

tShortName WithTail(tShortName name, size_t number) {
  const std::string tail = "~" + std::to_string(number);
  const size_t end =
      std::min<size_t>(std::find(&name[0], &name[kBase], ' ') - &name[0], kBase - tail.size());
  std::copy(tail.begin(), tail.end(), &name[end]);
  return name;
}

/** The number behind the last '~' of a short name, 0 when there is none. */
size_t TailOf(const tShortName& name) {
  const std::string_view base = TrimEnd({&name[0], kBase}, " ");
  const size_t tilde = base.rfind('~');
  size_t number = 0;
  if (tilde != std::string_view::npos)
    std::from_chars(base.data() + tilde + 1, base.data() + base.size(), number);
  return number;
}

std::string_view Extension(const tShortName& name) { return {&name[kBase], 3}; }

}  // namespace

std::u16string ToLongName(std::string_view text) {
  std::u16string units;
  while (!text.empty()) {
    const char32_t letter = TakeCodePoint(text);
    if (letter > 0xFFFF) units += char16_t(0xD7C0 + (letter >> 10));
    units += char16_t(letter > 0xFFFF ? 0xDC00 | (letter & 0x3FF) : letter);
  }
  return units;
}

std::string FromLongName(std::u16string_view units) {
  std::string text;
  for (size_t i = 0; i < units.size(); i++) {
    char32_t letter = units[i];
    if (letter >> 10 == 0x36 && i + 1 < units.size() && units[i + 1] >> 10 == 0x37)
      letter = ((letter & 0x3FF) + 0x40) << 10 | (units[++i] & 0x3FF);
    AppendCodePoint(text, IsNameCharacter(letter) && !IsSurrogate(letter) ? letter : U'_');
  }
  if (text.ends_with(' ') || text.ends_with('.')) text.back() = '_';
  return text;
}

std::optional<tFatName> ParseFatName(std::string_view text, tWildcards wildcards) {
  text = TrimEnd(text, " .");
  if (text.empty()) return std::nullopt;
  if (text.size() > kMaxLongName && ToLongName(text).size() > kMaxLongName) return std::nullopt;
  const bool isPattern = text.find_first_of("*?") != std::string_view::npos;
  for (char c : text) {
    const bool isWildcard = c == '*' || c == '?';
    if (isWildcard && wildcards == tWildcards::Allowed) continue;
    if (!IsNameCharacter(uint8_t(c))) return std::nullopt;
  }

  const size_t firstDot = std::min(text.find('.'), text.size());
  const size_t lastDot = text.rfind('.');
  const std::string_view base = text.substr(0, firstDot);
  const std::string_view extension =
      lastDot == std::string_view::npos ? std::string_view() : text.substr(lastDot + 1);

  tFatName name{std::string(text), {}, true};
  name.shortName.fill(' ');
  name.fitsShort = FillField(&name.shortName[0], kBase, TrimEnd(base, " "));
  name.fitsShort &= FillField(&name.shortName[kBase], 3, extension);
  name.fitsShort &= lastDot == std::string_view::npos || lastDot == firstDot;
  if (name.shortName[0] == ' ') {
    // Other systems hide files by a dot in front. Their short name is a tail and no more.
    if (text.size() <= 3) return std::nullopt;
    name.fitsShort = false;
  }
  if (isPattern && extension.empty()) name.shortName[kBase] = '*';
  return name;
}

std::string ShortNameText(const tShortName& name) {
  std::string bytes(TrimEnd({&name[0], kBase}, " "));
  const std::string_view extension = TrimEnd(Extension(name), " ");
  if (!extension.empty()) bytes.append(".").append(extension);
  std::string text;
  for (const char c : bytes) AppendCodePoint(text, uint8_t(c));
  return text;
}

bool IsNamed(const tFatName& name, const tShortName& shortName, std::string_view longName) {
  if (!longName.empty() && IsSameInAnyCase(name.text, longName)) return true;
  return name.fitsShort && name.shortName == shortName;
}

bool MatchesPattern(const tFatName& pattern, const tShortName& shortName,
                    std::string_view longName) {
  if (!longName.empty() && LongMatches(pattern.text, longName)) return true;
  if (!longName.empty() && !pattern.fitsShort) return false;
  return FieldMatches({&pattern.shortName[0], kBase}, {&shortName[0], kBase}) &&
         FieldMatches(Extension(pattern.shortName), Extension(shortName));
}

bool tShortNameChooser::IsLike(std::string_view longName) const {
  const std::string_view own = name.text;
  const size_t dot = own.find('.');
  const size_t length =
      std::min({kBase, own.size(), dot == std::string_view::npos ? kBase : dot + 1});
  return IsSameInAnyCase(own.substr(0, length), longName.substr(0, length));
}

void tShortNameChooser::Consider(const tShortName& taken, std::string_view longName) {
  const size_t tail = TailOf(taken);
  if (tail == 0 || taken != WithTail(name.shortName, tail)) return;
  if (takenTails.size() <= tail) takenTails.resize(tail + 1);
  takenTails[tail] = true;
  if (IsLike(longName)) next = std::max(next, tail + 1);
}

tShortName tShortNameChooser::Choose() const {
  size_t tail = next;
  while (tail < takenTails.size() && takenTails[tail]) tail++;
  return WithTail(name.shortName, tail);
}
