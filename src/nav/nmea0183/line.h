#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "core/date_time.h"
#include "core/geo/lat_lon.h"
#include "core/text/string.h"

/** Puts a sentence together, field after field, without its checksum. Numbers that are none, or too
 *  large for their field, come out as the nearest that fits. */
class tNmeaLine {
 public:
  explicit tNmeaLine(std::string_view address) : text('$' + std::string(address)) {}
  const std::string& Sentence() const { return text; }
  bool HasFields() const { return text.find(',') != text.npos; }

  tNmeaLine& Empty(int fields = 1);
  tNmeaLine& Letter(char v);
  /** Plain Latin letters, at most so many. What a sentence can't carry becomes a blank, so that no
   *  name moves the fields behind it. */
  tNmeaLine& Text(const tString& v, std::size_t longest);
  /** 'A' for yes, 'V' for no. */
  tNmeaLine& Status(bool v) { return Letter(v ? 'A' : 'V'); }
  tNmeaLine& Integer(std::int64_t v);
  /** `most` is the highest magnitude. */
  tNmeaLine& Decimal(double v, int decimals, double most);
  /** One decimal, the others cut off. */
  tNmeaLine& CutToTenths(double v);
  /** Radians as degrees in tenths. */
  tNmeaLine& Bearing(double v);
  /** Radians as whole degrees. */
  tNmeaLine& Degrees(double v);
  tNmeaLine& Time(const tDateTime& v);
  tNmeaLine& Date(const tDateTime& v);
  /** Four fields. */
  tNmeaLine& Position(const tLatLon& v);

 private:
  tNmeaLine& Coordinate(double angle, int degreeDigits, char positive, char negative);
  void Digits(std::int64_t v, int width);

  std::string text;
};
