#include "services/sensors/data_value.h"

#include <algorithm>

#include "host/clock.h"

const tDataValue* tDataValueList::Find(const tDataIdent& ident) const {
  const auto value =
      std::ranges::find_if(values, [&](auto& value) { return value.ident.Matches(ident); });
  return value == values.end() ? nullptr : &*value;
}

void tDataValueList::Set(int type, int modifier, double value, bool isValid) {
  tDataIdent ident;
  ident.datatype = type;
  ident.datamodifier = static_cast<std::uint8_t>(modifier);
  auto place =
      std::ranges::find_if(values, [&](auto& value) { return value.ident.Matches(ident); });
  if (place == values.end()) place = values.insert(values.end(), {ident, 0, 0, {}});
  place->value = value;
  place->atMs = host::TheClock().Milliseconds();
  auto& flags = place->ident.dataflags;
  flags =
      static_cast<std::uint8_t>(isValid ? flags | tDataIdent::kValid : flags & ~tDataIdent::kValid);
}
