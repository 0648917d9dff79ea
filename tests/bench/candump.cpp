#include "bench/candump.h"

#include <charconv>
#include <cstdio>

namespace {

/** Takes all of the text as one number. */
template <class T>
bool Parse(std::string_view text, int base, T& number) {
  const char* end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, number, base);
  return read.ec == std::errc() && read.ptr == end;
}

/** Cuts off what stands before the mark, and the mark. */
std::optional<std::string_view> CutTo(std::string_view& text, char mark) {
  const auto place = text.find(mark);
  if (place == text.npos) return std::nullopt;
  const auto before = text.substr(0, place);
  text.remove_prefix(place + 1);
  return before;
}

}  // namespace

std::string ToCandump(const tCanLogLine& line) {
  const auto& frame = line.frame;
  char text[80];
  int end = std::snprintf(text, sizeof text, "(%lld.%06lld) can0 %0*X#",
                          static_cast<long long>(line.microseconds / 1'000'000),
                          static_cast<long long>(line.microseconds % 1'000'000),
                          frame.flags & tCanFrame::Extended ? 8 : 3, frame.id);
  for (int i = 0; i < frame.length && i < 8; ++i) {
    end += std::snprintf(text + end, sizeof text - static_cast<std::size_t>(end), "%02X",
                         frame.data[static_cast<std::size_t>(i)]);
  }
  return text;
}

std::optional<tCanLogLine> FromCandump(std::string_view text) {
  while (!text.empty() && (text.back() == '\r' || text.back() == ' ')) text.remove_suffix(1);
  if (!text.starts_with('(')) return std::nullopt;
  text.remove_prefix(1);
  const auto seconds = CutTo(text, '.');
  const auto fraction = CutTo(text, ')');
  if (!seconds || !fraction || !text.starts_with(' ')) return std::nullopt;
  text.remove_prefix(1);
  const auto interface = CutTo(text, ' ');
  const auto id = CutTo(text, '#');
  if (!interface || !id || (id->size() != 3 && id->size() != 8)) return std::nullopt;

  tCanLogLine line;
  std::uint32_t wholeSeconds = 0, microseconds = 0;
  if (fraction->size() != 6 || !Parse(*seconds, 10, wholeSeconds) ||
      !Parse(*fraction, 10, microseconds) || !Parse(*id, 16, line.frame.id)) {
    return std::nullopt;
  }
  line.microseconds = wholeSeconds * 1'000'000LL + microseconds;
  const bool extended = id->size() == 8;
  line.frame.flags = extended ? tCanFrame::Extended : tCanFrame::Standard;
  if (line.frame.id >> (extended ? 29 : 11)) return std::nullopt;
  if (text.size() > 16 || text.size() % 2 != 0) return std::nullopt;
  for (; !text.empty(); text.remove_prefix(2)) {
    if (!Parse(text.substr(0, 2), 16, line.frame.data[line.frame.length++])) return std::nullopt;
  }
  return line;
}
