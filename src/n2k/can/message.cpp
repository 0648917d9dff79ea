#include "n2k/can/message.h"

#include <algorithm>

tN2kHeader tN2kHeader::OfIdentifier(std::uint32_t id) {
  tN2kHeader header{.pgn = id >> 8 & 0x3FFFF,
                    .priority = static_cast<std::uint8_t>(id >> 26 & 7),
                    .source = static_cast<std::uint8_t>(id)};
  if (IsAddressed(header.pgn)) {
    header.destination = static_cast<std::uint8_t>(header.pgn);
    header.pgn -= header.destination;
  }
  return header;
}

std::uint32_t tN2kHeader::Identifier() const {
  return (priority & 7U) << 26 | (pgn | (IsAddressed(pgn) ? destination : 0U)) << 8 | source;
}

tN2kMessage::tN2kMessage(const tN2kHeader& header, tBytes payload) : tN2kHeader(header) {
  Append(payload);
}

tN2kMessage tN2kMessage::OfMaker(tPgn pgn, std::uint8_t priority) {
  return tN2kMessage({pgn, priority}).Put<std::uint16_t>(kMakerHeader);
}

std::optional<std::uint32_t> tN2kMessage::Bits(std::size_t at, int first, int count) const {
  const auto covered = static_cast<std::size_t>(first + count + 7) / 8;
  if (at + covered > size) return std::nullopt;
  std::uint32_t word = 0;
  for (std::size_t i = covered; i-- > 0;) word = word << 8 | bytes[at + i];
  return word >> first & ((1U << count) - 1);
}

std::string_view tN2kMessage::Text(std::size_t at, std::size_t count) const {
  const tBytes field = Head(Tail(Bytes(), at), count);
  std::string_view text(reinterpret_cast<const char*>(field.data()), field.size());
  text = text.substr(0, text.find('\0'));
  return text.substr(0, text.find_last_not_of(" \xFF") + 1);
}

tN2kMessage& tN2kMessage::PutText(std::string_view text, std::size_t width) {
  text = text.substr(0, width - 1);
  for (const char c : text) Byte(c);
  return Unused(width - text.size(), 0);
}

tN2kMessage& tN2kMessage::Unused(std::size_t count, std::uint8_t fill) {
  count = std::min(count, kRoom - size);
  std::fill_n(bytes.begin() + size, count, fill);
  size += count;
  return *this;
}

tN2kMessage& tN2kMessage::Append(tBytes more) {
  more = Head(more, kRoom - size);
  std::ranges::copy(more, bytes.begin() + size);
  size += more.size();
  return *this;
}
