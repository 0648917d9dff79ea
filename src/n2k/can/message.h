#pragma once

#include <array>
#include <limits>
#include <optional>
#include <span>
#include <string_view>

#include "core/little_endian.h"
#include "n2k/can/pgn.h"

using tBytes = std::span<const std::uint8_t>;

/** What the identifier of a frame says. */
struct tN2kHeader {
  std::uint32_t pgn = 0;
  std::uint8_t priority = 6;              // 0 goes first
  std::uint8_t destination = kEverybody;  // counts only where IsAddressed(pgn)
  std::uint8_t source = kNullAddress;     // the stack enters it when it sends

  static tN2kHeader OfIdentifier(std::uint32_t id);
  std::uint32_t Identifier() const;
};

/** One message, read and written without a way to get beyond its end.
 *
 *      if (const auto centimetres = message.Field<std::uint32_t>(1)) ...
 *
 *      tN2kMessage depth({kDepthPgn, 3});
 *      depth.Unused(1).Put<std::uint32_t>(centimetres).Put<std::int16_t>(offset).Unused(1); */
class tN2kMessage : public tN2kHeader {
 public:
  /** The longest that the unit takes, by the transport protocol. */
  static constexpr std::size_t kRoom = 500;

  explicit tN2kMessage(const tN2kHeader& header = {}, tBytes payload = {});
  /** One of the maker's own, which begins with his header. */
  static tN2kMessage OfMaker(tPgn pgn, std::uint8_t priority = 6);

  tBytes Bytes() const { return {bytes.data(), size}; }
  std::size_t Size() const { return size; }
  bool IsOfMaker() const { return size > 2 && Raw<std::uint16_t>(0) == kMakerHeader; }

  // ---- reading: nothing where the message ends too early

  template <class T>
  std::optional<T> Raw(std::size_t at) const {
    return at + sizeof(T) <= size ? std::optional(LoadLittle<T>(&bytes[at])) : std::nullopt;
  }
  /** Nor for the three highest values, which say "not available", "out of range" and "reserved". */
  template <class T>
  std::optional<T> Field(std::size_t at) const {
    const std::optional<T> value = Raw<T>(at);
    return value && *value <= kMost<T> ? value : std::nullopt;
  }
  /** Up to 24 bits that begin in the byte `at`. */
  std::optional<std::uint32_t> Bits(std::size_t at, int first, int count) const;
  /** As much of it as there is, without what fills the field up. */
  std::string_view Text(std::size_t at, std::size_t count) const;

  // ---- writing: what finds no room is left out

  /** Whole numbers as they are. A double is rounded; one that the field cannot hold goes out as "out
   *  of range", and no value as "not available". */
  template <class T>
  tN2kMessage& Put(std::integral auto value) {
    std::array<std::uint8_t, sizeof(T)> field;
    StoreLittle(field.data(), static_cast<T>(value));
    return Append(field);
  }
  template <class T>
  tN2kMessage& Put(std::optional<double> value) {
    if (!value) return Put<T>(std::numeric_limits<T>::max());
    const double rounded = *value + (*value < 0 ? -0.5 : 0.5);
    const bool fits = rounded > static_cast<double>(std::numeric_limits<T>::min()) - 1 &&
                      rounded < static_cast<double>(kMost<T>) + 1;
    return Put<T>(fits ? static_cast<T>(rounded) : std::numeric_limits<T>::max() - 1);
  }
  tN2kMessage& Byte(int value) { return Put<std::uint8_t>(value); }
  tN2kMessage& Nibbles(int low, int high) { return Byte((low & 0x0F) | high << 4); }
  tN2kMessage& PutPgn(std::uint32_t pgn) {
    return Put<std::uint16_t>(pgn).Put<std::uint8_t>(pgn >> 16);
  }
  /** Cut so that a zero ends it, and filled up with more. */
  tN2kMessage& PutText(std::string_view text, std::size_t width);
  tN2kMessage& Unused(std::size_t count, std::uint8_t fill = 0xFF);
  tN2kMessage& Append(tBytes more);

 private:
  template <class T>
  static constexpr T kMost = std::numeric_limits<T>::max() - 3;

  std::size_t size = 0;
  std::array<std::uint8_t, kRoom> bytes;
};

/** The first bytes, or all where there are fewer; and what comes behind them. */
inline tBytes Head(tBytes bytes, std::size_t count) {
  return bytes.first(count < bytes.size() ? count : bytes.size());
}
inline tBytes Tail(tBytes bytes, std::size_t from) {
  return bytes.subspan(Head(bytes, from).size());
}
