#include "core/text/xml_reader.h"

#include <strings.h>

#include <algorithm>
#include <charconv>

#include "core/kernel_lock.h"
#include "core/text/utf8.h"

namespace {

constexpr std::size_t kLongestText = 4096;
constexpr std::size_t kLongestEntity = 32;  // numbers may have leading zeros
constexpr std::string_view kVerbatim = "<![CDATA[", kVerbatimEnd = "]]>";

bool IsSpace(int c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

void Append(std::string& text, char c) {
  if (text.size() < kLongestText) text += c;
}

/** "</name>", perhaps with blanks before its end. */
bool IsClosingTag(std::string_view tag, std::string_view name) {
  if (!tag.starts_with("</") || !tag.substr(2).starts_with(name)) return false;
  tag.remove_prefix(2 + name.size());
  return std::ranges::all_of(tag.substr(0, tag.size() - 1), IsSpace);
}

const tXmlElement* Find(const std::vector<tXmlElement>& table, const std::string& name) {
  const std::string local = name.substr(name.rfind(':') + 1);  // all of it without a prefix
  const auto row = std::ranges::find_if(
      table, [&](const tXmlElement& e) { return strcasecmp(e.name, local.c_str()) == 0; });
  return row == table.end() ? nullptr : &*row;
}

/** The character that stands for "&name;"; 0 when the name is none. */
char32_t Entity(std::string_view name) {
  constexpr std::pair<std::string_view, char> kNames[] = {
      {"amp", '&'}, {"lt", '<'}, {"gt", '>'}, {"quot", '"'}, {"apos", '\''}};
  for (auto& [known, c] : kNames) {
    if (name == known) return c;
  }
  if (!name.starts_with('#')) return 0;
  name.remove_prefix(1);
  const bool hex = name.starts_with('x');
  if (hex) name.remove_prefix(1);
  std::uint32_t codePoint = 0;
  std::from_chars(name.data(), name.data() + name.size(), codePoint, hex ? 16 : 10);
  return codePoint < 0x110000 ? codePoint : 0;
}

/** What the raw text between two tags, or between quotes, says. */
std::string PlainText(std::string_view raw) {
  constexpr std::string_view kSpaces = " \t\n\v\f\r";
  std::string text;
  while (!raw.empty()) {
    std::size_t used = 1;
    if (raw.starts_with(kVerbatim)) {
      raw.remove_prefix(kVerbatim.size());
      const std::string_view inside = raw.substr(0, raw.find(kVerbatimEnd));
      text += inside;
      used = std::min(inside.size() + kVerbatimEnd.size(), raw.size());
    } else if (raw.front() == '&') {
      const std::size_t end = raw.substr(0, kLongestEntity).find(';');
      const char32_t c = end == std::string_view::npos ? 0 : Entity(raw.substr(1, end - 1));
      if (c != 0) used = end + 1;
      AppendCodePoint(text, c != 0 ? c : U'&');
    } else if (IsSpace(raw.front())) {
      const std::string_view spaces = raw.substr(0, raw.find_first_not_of(kSpaces));
      used = spaces.size();
      const bool acrossLines = spaces.find_first_of("\r\n") != std::string_view::npos;
      const bool between = !text.empty() && used < raw.size();
      text += !acrossLines ? spaces : between ? " " : "";
    } else {
      text += raw.front();
    }
    raw.remove_prefix(used);
  }
  return text;
}

}  // namespace

void tXmlReader::OpenAnyText(tRead source, std::int64_t sourceSize) {
  constexpr std::size_t kChunk = 4096;
  read = std::move(source);
  size = sourceSize;
  position = 0;
  rest = {};
  chunk.resize(kChunk);
  for (char c : kByteOrderMark) {
    if (Peek() == static_cast<std::uint8_t>(c)) Take();
  }
  SkipSpaces();
}

bool tXmlReader::Open(tRead source, std::int64_t sourceSize) {
  constexpr std::string_view kProlog = "<?xml";
  OpenAnyText(std::move(source), sourceSize);
  for (char c : kProlog) {
    if (Take() != c) return false;
  }
  SkipPast("?>");
  return true;
}

bool tXmlReader::OpenMemory(std::span<const std::uint8_t> bytes) {
  return Open(
      [bytes](std::span<std::uint8_t> to) mutable {
        const std::size_t n = std::min(bytes.size(), to.size());
        std::copy_n(bytes.begin(), n, to.begin());
        bytes = bytes.subspan(n);
        return static_cast<int>(n);
      },
      static_cast<std::int64_t>(bytes.size()));
}

int tXmlReader::Peek() {
  if (rest.empty()) {
    const int n = read ? read(chunk) : 0;
    if (n <= 0) {
      read = nullptr;
      whole = whole && depth == 0;
      return kEnd;
    }
    rest = std::span(chunk).first(std::min(static_cast<std::size_t>(n), chunk.size()));
  }
  return rest.front();
}

int tXmlReader::Take() {
  const int c = Peek();
  if (c == kEnd) return kEnd;
  rest = rest.subspan(1);
  ++position;
  return c;
}

void tXmlReader::SkipSpaces() {
  while (IsSpace(Peek())) Take();
}

void tXmlReader::SkipPast(std::string_view mark, std::string* skipped) {
  std::string last;
  for (int c = Take(); c != kEnd; c = Take()) {
    if (skipped) Append(*skipped, static_cast<char>(c));
    last += static_cast<char>(c);
    if (last.size() > mark.size()) last.erase(0, 1);
    if (last == mark) return;
  }
}

std::string tXmlReader::TakeName() {
  std::string name;
  for (int c = Peek(); c != kEnd && !IsSpace(c) && c != '/' && c != '>' && c != '=' && c != '<';
       c = Peek()) {
    Append(name, static_cast<char>(Take()));
  }
  return name;
}

/** A '<' ends it too: then the closing quote is missing. */
std::string tXmlReader::TakeValue() {
  const int quote = Peek();
  if (quote != '"' && quote != '\'') return TakeName();
  Take();
  std::string value;
  while (Peek() != kEnd && Peek() != quote && Peek() != '<') {
    Append(value, static_cast<char>(Take()));
  }
  if (Peek() == quote) Take();
  return PlainText(value);
}

/** Everything up to the closing tag; other tags, and a '<' that begins none, belong to it. */
std::string tXmlReader::TakeContent(const std::string& name) {
  std::string text;
  std::string tag;            // what has come since the last '<'
  std::size_t beforeTag = 0;  // the length of the text until then
  for (int c = Take(); c != kEnd; c = Take()) {
    if (c == '<') {
      tag.clear();
      beforeTag = text.size();
    }
    Append(text, static_cast<char>(c));
    Append(tag, static_cast<char>(c));
    if (tag == kVerbatim) {
      SkipPast(kVerbatimEnd, &text);
    } else if (tag == "<!--") {
      text.resize(beforeTag);
      SkipPast("-->");
    } else if (c == '>' && IsClosingTag(tag, name)) {
      text.resize(beforeTag);
      break;
    }
  }
  return PlainText(text);
}

void tXmlReader::Parse(const std::vector<tXmlElement>& table,
                       const std::function<void(int)>& progress) {
  onProgress = progress;
  elements = depth = 0;
  whole = true;
  while (Peek() != kEnd) Walk(table, "");  // a stray closing tag does not end the document
}

/** One level: until its closing tag or the end of the text. */
void tXmlReader::Walk(const std::vector<tXmlElement>& table, const std::string& owner) {
  while (true) {
    SkipPast("<");
    switch (Peek()) {
      case kEnd:
        return;
      case '/':
        Take();
        whole = TakeName() == owner && whole;
        SkipPast(">");
        return;
      case '?':
      case '!':
        SkipDeclaration();
        break;
      default:
        ReadElement(table);
    }
  }
}

void tXmlReader::ReadElement(const std::vector<tXmlElement>& table) {
  constexpr int kBetweenProgress = 100;
  KernelSafePoint();
  if (++elements % kBetweenProgress == 0 && onProgress && size > 0) {
    onProgress(static_cast<int>(std::min<std::int64_t>(position * 100 / size, 100)));
  }

  ++depth;
  const std::string name = TakeName();
  const tXmlElement* element = Find(table, name);
  if (!element) {
    if (ReadAttributes(nullptr)) SkipElement(name);
    --depth;
    return;
  }
  if (element->children.empty()) {
    const std::string text = ReadAttributes(nullptr) ? TakeContent(name) : "";
    if (element->onText) element->onText(text);
  } else {
    if (element->onText) element->onText(name);
    if (ReadAttributes(element)) Walk(element->children, name);
  }
  --depth;
  if (element->onEnd) element->onEnd();
}

bool tXmlReader::ReadAttributes(const tXmlElement* element) {
  bool closed = false;
  while (true) {
    SkipSpaces();
    const int c = Peek();
    if (c == kEnd || c == '<') return false;  // the tag breaks off
    if (c == '>' || c == '/' || c == '=') {
      Take();
      if (c == '>') return !closed;
      closed = c == '/';
      continue;
    }
    const std::string name = TakeName();
    SkipSpaces();
    if (Peek() != '=') continue;
    Take();
    SkipSpaces();
    const std::string value = TakeValue();
    const tXmlElement* attribute = element ? Find(element->children, name) : nullptr;
    if (attribute && attribute->onText) attribute->onText(value);
  }
}

void tXmlReader::SkipElement(const std::string& name) {
  for (int open = 1; open > 0 && Peek() != kEnd;) {
    SkipPast("<");
    if (Peek() == '/') {
      Take();
      if (TakeName() == name) --open;
      SkipPast(">");
    } else if (Peek() == '?' || Peek() == '!') {
      SkipDeclaration();
    } else {
      const bool same = TakeName() == name;
      if (ReadAttributes(nullptr) && same) ++open;
    }
  }
}

void tXmlReader::SkipDeclaration() {
  constexpr std::pair<std::string_view, std::string_view> kKinds[] = {
      {"!--", "-->"}, {"![CDATA[", "]]>"}, {"?", "?>"}};
  std::string begin;
  while (Peek() != kEnd) {
    begin += static_cast<char>(Take());
    for (auto& [first, last] : kKinds) {
      if (begin == first) return SkipPast(last);
    }
    if (begin.back() == '>') return;
  }
}

template <std::size_t n>
std::array<int, n> ParseNumbers(std::string_view text) {
  std::array<int, n> numbers{};
  for (int& number : numbers) {
    if (&number != &numbers.front()) {
      if (!text.starts_with(',')) return {};
      text.remove_prefix(1);
    }
    while (!text.empty() && IsSpace(text.front())) text.remove_prefix(1);
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc()) return {};
    text.remove_prefix(end - text.data());
  }
  return numbers;
}

template std::array<int, 2> ParseNumbers<2>(std::string_view);
template std::array<int, 3> ParseNumbers<3>(std::string_view);
