#pragma once

#include <limits>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "core/date_time.h"
#include "core/geo/lat_lon.h"

/** Takes a sentence apart, field after field. Each call names what a field means and the variable
 *  for it, which an empty or impossible field leaves as it was. A sentence that is read often is a
 *  struct that says so once (nav/nmea0183/sentences.h):
 *
 *      struct tGll {
 *        std::optional<tLatLon> position;
 *        tDateTime utc;
 *        bool valid = false;
 *        void Fields(auto& sentence) { sentence.Position(position).Time(utc).Is('A', valid); }
 *      };
 *      const tGll gll = ReadSentence<tGll>(text); */
class tNmeaFields {
 public:
  /** Begins behind the address. The text must outlive this. */
  explicit tNmeaFields(std::string_view sentence);

  /** Empty for ever after the last one. */
  std::string_view Next();
  /** Fields that are still to come, empty ones too. */
  int Left() const;

  tNmeaFields& Skip(int n = 1);
  tNmeaFields& Text(std::string& v);
  tNmeaFields& Is(char letter, bool& v);
  template <class T>
  tNmeaFields& Number(T& v) {
    const auto number = NumberIn(Next());
    if (!number) return *this;
    if constexpr (std::is_integral_v<T>) {
      using tLimits = std::numeric_limits<T>;
      if (*number < tLimits::min() || *number > tLimits::max()) return *this;
    }
    v = static_cast<T>(*number);
    return *this;
  }
  /** Nothing says that the field was empty. */
  tNmeaFields& Number(std::optional<double>& v) {
    v = NumberIn(Next());
    return *this;
  }
  /** Into radians. */
  tNmeaFields& Degrees(double& v);
  /** "hhmmss.ss", to the nearest second: the 60th is the next minute's first. */
  tNmeaFields& Time(tDateTime& v);
  /** "ddmmyy" of this century. */
  tNmeaFields& Date(tDateTime& v);
  /** "ddmm.mmmm,N,dddmm.mmmm,E", four fields. 0 N 0 E is what instruments without a position send,
   *  so it is none. */
  tNmeaFields& Position(std::optional<tLatLon>& v);

  /** What the text begins with; nothing when that is no number. */
  static std::optional<double> NumberIn(std::string_view text);
  /** Sets the time of day that "hhmmss.ss" says; false when that is none. */
  static bool TimeIn(std::string_view text, tDateTime& v);
  /** A text of nothing but digits. */
  static std::optional<int> DigitsIn(std::string_view text);

 private:
  std::string_view rest;
  bool hasMore;
};

/** Fields that say nothing leave what `start` has. */
template <class T>
T ReadSentence(std::string_view sentence, T start = {}) {
  tNmeaFields fields(sentence);
  start.Fields(fields);
  return start;
}
