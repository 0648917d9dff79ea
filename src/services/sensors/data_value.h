#pragma once

#include <cstdint>
#include <vector>

#include "core/text/string.h"
#include "userdata/data_ident.h"

/** The last reading of one kind from one source. Distances in nautical miles, depths in feet, speeds
 *  in knots, angles in radians, temperatures in degrees Celsius, voltages in hundredths of a volt. */
struct tDataValue {
  tDataIdent ident;
  double value = 0;
  std::int64_t atMs = 0;  // host::Clock
  tString text;           // of its own, with tDataIdent::kOwnText

  bool IsValid() const { return (ident.dataflags & tDataIdent::kValid) != 0; }
};

/** All that one source measures, without an order. */
class tDataValueList {
 public:
  /** Null when the source has no such reading. */
  const tDataValue* Find(const tDataIdent& ident) const;
  /** A new reading: takes the place of the last one of its kind, or joins the list. */
  void Set(int type, int modifier, double value, bool isValid);

  auto begin() const { return values.begin(); }
  auto end() const { return values.end(); }

 private:
  std::vector<tDataValue> values;
};
