#include "map/database/at5/search_records.h"

#include "core/kernel_lock.h"

namespace {

/** Streets have their whole name in one text, and their pieces know their localities. */
constexpr int kWholeNamesVersion = 8;

// The same in every language.
constexpr const char* kPrefixes[16] = {"",   "N ",  "NE ", "E ",  "SE ", "S ",  "SW ",
                                       "W ", "NW ", "I-",  "US ", "SH ", "Hwy "};
constexpr const char* kSuffixes[16] = {"", " N", " NE", " E", " SE", " S", " SW", " W", " NW"};

}  // namespace

tAT5Locality ReadIndexRecord(tAT5Reader& in) {
  tAT5Locality locality{in.Text(), in.Text(), in.Text(), in.Text()};
  in.UInt24();
  return locality;
}

tAT5CategoryEntry ReadCategoryEntry(tAT5Reader& in) {
  return {in.UInt16(), in.UInt32(), in.version >= kWholeNamesVersion ? in.Text() : tString()};
}

tAT5NameReference ReadNameReference(tAT5Reader& in) {
  tAT5NameReference reference{in.Packed(), in.Packed()};
  if (in.version < kWholeNamesVersion) {
    in.Packed();
  } else if (reference.leftLocality = in.Int32(); reference.leftLocality == -1) {
    reference.leftLocality = in.Int32();
    reference.rightLocality = in.Int32();
  }
  return reference;
}

std::vector<tAT5NameReference> ReadNameReferences(tAT5Reader& in) {
  constexpr int kShortest = 3, kMost = 1 << 20;
  std::vector<tAT5NameReference> references(std::min(in.Count(kShortest), kMost));
  for (tAT5NameReference& reference : references) {
    KernelSafePoint();
    reference = ReadNameReference(in);
  }
  return references;
}

tAT5StreetName ReadStreetName(tAT5Reader& in) {
  tAT5StreetName street;
  street.name = in.Text();
  if (in.version >= kWholeNamesVersion) return street;
  street.type = in.Text();
  const std::uint8_t words = in.Byte();
  street.prefix = words >> 4;
  street.suffix = words & 0xF;
  return street;
}

tString tAT5StreetName::Composed() const {
  tString text = tString(kPrefixes[prefix & 0xF]) + name;
  if (!type.IsEmpty()) text += tString(" ") + type;
  return text + kSuffixes[suffix & 0xF];
}

tAT5ExitReference ReadExitReference(tAT5Reader& in) {
  return {in.UInt32(), in.UInt16(), in.UInt16()};
}
