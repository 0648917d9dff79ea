#pragma once

#include <cstdint>
#include <optional>
#include <variant>
#include <vector>

#include "core/stream.h"

// A sound is a list of these. Frequencies are in hertz, times in milliseconds; a level of 1024 is
// full.

struct tToneItem {
  std::int16_t frequency = 0;  // 0: a rest, in which the tone before it dies away
  std::int16_t duration = 0;
  void Fields(auto& record) { record.Int16(frequency, duration); }
};
/** The repeated part begins. */
struct tLoopItem {
  void Fields(auto&) {}
};
/** The repeated part ends: it is heard `count` times in all. */
struct tRepeatItem {
  static constexpr std::int16_t kForever = -1;
  std::int16_t count = kForever;
  void Fields(auto& record) { record.Int16(count); }
};
/** How tones begin and end from here on, in later sounds, too. */
struct tEnvelopeItem {
  std::int16_t attack = 50;
  std::uint16_t peak = 1024;
  std::int16_t decay = 0;
  std::uint16_t sustain = 1024;
  std::int16_t release = 50;
  void Fields(auto& record) {
    record.Int16(attack).UInt16(peak).Int16(decay).UInt16(sustain).Int16(release);
  }
};
/** A tone that glides from one frequency to another. */
struct tSweepItem {
  std::int16_t from = 0;
  std::int16_t to = 0;
  std::int16_t duration = 0;
  void Fields(auto& record) { record.Int16(from, to, duration); }
};

/** The alternatives stand in the order of their codes in streams. */
using tVariantItem = std::variant<tToneItem, tLoopItem, tRepeatItem, tEnvelopeItem, tSweepItem>;
using tVariantList = std::vector<tVariantItem>;

void WriteVariantList(tStream& stream, const tVariantList& list);
/** Nothing when the stream holds no whole list. */
std::optional<tVariantList> ReadVariantList(tStream& stream);
