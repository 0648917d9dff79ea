#pragma once

#include <cstdint>

#include "map/database/at5/reader.h"

/** Features are stored as the fields in which they differ from the template of their definition.
 *
 *  A record that is read for the first time begins with two words: the mask of the fields that its
 *  features will carry, and the flags of those that follow now. A copy of it reads a feature:
 *
 *      tAT5PointFeature point = *definition.Template<tAT5PointFeature>();
 *      while (!in.AtEnd()) ReadObject(in, point);
 *
 *  Each class has Read(in, flags), which reads the fields that the flags name. */
struct tAT5Record {
  static constexpr std::uint32_t kReadOnce = 0x80000000;
  static constexpr std::int32_t kOwnSymbol = 0x8000;
  static constexpr std::int32_t kNoSymbol = -1;

  std::uint32_t mask = 0;

  /** Inside Read: this is a feature, and no template. */
  bool IsReadAgain() const { return mask & kReadOnce; }
  /** Its features carry one of these fields. */
  bool Has(std::uint32_t fields) const { return mask & fields; }

 protected:
  /** What a feature names is a symbol of its own map; what a template names, one of the map that the
   *  definition came from. */
  std::int32_t SymbolReference(std::int32_t stored) const {
    return IsReadAgain() ? stored | kOwnSymbol : stored;
  }
};

template <class tRecord>
void ReadObject(tAT5Reader& in, tRecord& record) {
  if (record.IsReadAgain()) return record.Read(in, record.mask);
  record.mask = in.UInt32() & ~tAT5Record::kReadOnce;
  record.Read(in, in.UInt32());
  record.mask |= tAT5Record::kReadOnce;
}

/** Of heights and of the values of vertices. */
constexpr float kAT5NoValue = -10000;

/** A height in three bytes. Zero stands for none. */
inline float ReadHeight(tAT5Reader& in) {
  const float fraction = in.Byte() / 256.0f;
  const float height = in.Int16() + fraction;
  return height == 0 ? kAT5NoValue : height;
}
