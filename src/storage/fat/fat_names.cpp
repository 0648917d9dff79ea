#include "storage/fat/fat_names.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr size_t kBase = 8;
constexpr size_t kMaxLongName = 255;
constexpr std::string_view kNeverInNames = "\"*/:<>?\\|";

char Upper(char c) { return c >= 'a' && c <= 'z' ? char(c - 'a' + 'A') : c; }

bool SameLetter(char a, char b) { return Upper(a) == Upper(b); }

bool SameText(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), SameLetter);
}

/** Puts up to `size` characters of `text` into a field of a short name. False when something of it
 *  is lost there. */
bool FillField(char* field, size_t size, std::string_view text) {
  size_t used = 0;
  for (char c : text) {
    if (c == ' ' || used == size) continue;
    field[used++] = Upper(c);
    if (c == '*') break;
  }
  return text.size() <= size && text.find(' ') == std::string_view::npos;
}

std::string_view TrimEnd(std::string_view text, std::string_view what) {
  return text.substr(0, text.find_last_not_of(what) + 1);
}

/** '*' stands for the rest of the field, '?' for any character. */
bool FieldMatches(std::string_view pattern, std::string_view field) {
  for (size_t i = 0; i < field.size(); i++) {
    if (pattern[i] == '*') return true;
    if (pattern[i] != '?' && !SameLetter(pattern[i], field[i])) return false;
  }
  return true;
}

/** '*' stands for all up to the next '.', or for the rest when it ends the pattern. */
bool LongMatches(std::string_view pattern, std::string_view text) {
  size_t at = 0;
  for (size_t i = 0; i < pattern.size(); i++) {
    if (pattern[i] == '*') {
      const size_t dot = pattern.find('.', i);
      if (dot == std::string_view::npos) return true;
      // The extension is what follows the name's last dot, as for short names.
      const bool lastDot = pattern.find('.', dot + 1) == std::string_view::npos;
      const size_t found = lastDot ? text.rfind('.') : text.find('.', at);
      if (found == std::string_view::npos || found < at) return pattern.substr(dot) == ".*";
      at = found;
      i = dot - 1;
      continue;
    }
    if (at >= text.size() || (pattern[i] != '?' && !SameLetter(pattern[i], text[at]))) return false;
    at++;
  }
  return at == text.size();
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

bool IsNameCharacter(char c) {
  return uint8_t(c) >= ' ' && kNeverInNames.find(c) == std::string_view::npos;
}

std::optional<tFatName> ParseFatName(std::string_view text, tWildcards wildcards) {
  text = TrimEnd(text, " .");
  if (text.empty() || text.size() > kMaxLongName) return std::nullopt;
  const bool isPattern = text.find_first_of("*?") != std::string_view::npos;
  for (char c : text) {
    const bool isWildcard = c == '*' || c == '?';
    if (isWildcard && wildcards == tWildcards::Allowed) continue;
    if (!IsNameCharacter(c)) return std::nullopt;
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
  std::string text(TrimEnd({&name[0], kBase}, " "));
  const std::string_view extension = TrimEnd(Extension(name), " ");
  if (!extension.empty()) text.append(".").append(extension);
  return text;
}

bool IsNamed(const tFatName& name, const tShortName& shortName, std::string_view longName) {
  if (!longName.empty() && SameText(name.text, longName)) return true;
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
  return SameText(own.substr(0, length), longName.substr(0, length));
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
