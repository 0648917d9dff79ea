#include "services/sensors/data_value.h"

#include "host/clock.h"
#include "userdata/data_type.h"

namespace {

constexpr int kLifeMs = 10000;

std::int64_t Now() { return host::TheClock().Milliseconds(); }

/** Of two messages that tell the same, the better one counts as long as it does tell it. One that leaves it
 *  open may be about something else: it says nothing of what another has just told. */
bool MayReplace(const tDataValue& last, const tDataValue& reading) {
  constexpr int kPatienceMs = 3000;
  const std::int64_t age = Now() - last.atMs;
  if (!last.IsValid()) return true;
  if (!reading.IsValid() || reading.teller != last.teller) return age > kPatienceMs;
  return !reading.isSecondBest || last.isSecondBest || age > kLifeMs;
}

}  // namespace

tDataValue tDataValue::Of(const tDataIdent& ident, std::optional<double> value) {
  tDataValue reading{ident, value.value_or(0)};
  reading.SetFlag(tDataIdent::kValid, value.has_value());
  reading.hasValue = value.has_value();
  return reading;
}

void tDataValue::SetFlag(tDataIdent::tFlags flag, bool on) {
  ident.dataflags =
      static_cast<std::uint8_t>(on ? ident.dataflags | flag : ident.dataflags & ~flag);
}

void tDataValue::SetText(const tString& caption) {
  text = caption;
  SetFlag(tDataIdent::kOwnText, !caption.IsEmpty());
}

const tDataValue* tDataValueList::Find(const tDataIdent& ident) const {
  const auto value =
      std::ranges::find_if(values, [&](auto& value) { return value.ident.Matches(ident); });
  return value == values.end() ? nullptr : &*value;
}

std::optional<double> tDataValueList::Reading(const tDataIdent& ident) const {
  const tDataValue* found = Find(ident);
  return found && found->IsValid() ? std::optional(found->value) : std::nullopt;
}

tDataValue& tDataValueList::Touch(const tDataIdent& ident) {
  const tDataValue* found = Find(ident);
  tDataValue& entry = found ? values[static_cast<std::size_t>(found - values.data())]
                            : values.emplace_back(tDataValue::Of(ident, std::nullopt));
  entry.atMs = Now();
  if (found) return entry;
  const auto known = std::ranges::find_if(
      gone, [&](const tDataValue& value) { return value.ident.Matches(ident); });
  if (known != gone.end()) {
    entry.SetText(known->text);
    gone.erase(known);
  }
  return entry;
}

bool tDataValueList::Refresh(const tDataValue& reading) {
  const tDataValue* last = Find(reading.ident);
  const bool mayJoin =
      reading.IsValid() && reading.ident.datatype != kNoData && std::ssize(values) < kMostValues;
  if (last ? !MayReplace(*last, reading) : !mayJoin) return false;
  const bool isNew = !last;
  tDataValue& entry = Touch(reading.ident);
  entry.SetFlag(tDataIdent::kValid, reading.IsValid());
  if (!reading.hasValue) return isNew;
  entry.value = reading.value;
  entry.hasValue = true;
  entry.isMagnetic = reading.isMagnetic;
  entry.isSecondBest = reading.isSecondBest;
  entry.teller = reading.teller;
  return isNew;
}

void tDataValueList::Set(int type, int modifier, double value, bool isValid) {
  tDataValue& entry = Touch(DataIdent(type, modifier));
  entry.value = value;
  entry.hasValue = entry.hasValue || isValid;
  entry.SetFlag(tDataIdent::kValid, isValid);
}

void tDataValueList::Set(int type, int modifier, const tKeptReading& now) {
  Set(type, modifier, now.value, now.isValid);
  Touch(DataIdent(type, modifier)).hasValue = now.hasValue;
}

bool tDataValueList::DropIf(const auto& isOver) {
  std::ranges::copy_if(values, std::back_inserter(gone), [&](const tDataValue& value) {
    return isOver(value) && value.Has(tDataIdent::kOwnText);
  });
  return std::erase_if(values, isOver) > 0;
}

bool tDataValueList::Expire() {
  return DropIf([oldest = Now() - kLifeMs](const tDataValue& value) {
    return value.atMs < oldest && !value.Has(tDataIdent::kNeverExpires);
  });
}

void tDataValueList::Clear() {
  DropIf([](const tDataValue&) { return true; });
}

tString tDataValueList::CaptionOf(const tDataIdent& ident) const {
  for (const auto* list : {&values, &gone}) {
    for (const tDataValue& value : *list) {
      if (value.ident.Matches(ident)) return value.text;
    }
  }
  return {};
}

bool tDataValueList::HasCaptions() const {
  const auto isCaptioned = [](const tDataValue& value) { return value.Has(tDataIdent::kOwnText); };
  return !gone.empty() || std::ranges::any_of(values, isCaptioned);
}

void tDataValueList::TouchAll() {
  std::erase_if(values, [](auto& value) { return value.ident.datatype == kNoData; });
  for (tDataValue& value : values) {
    value.atMs = Now();
    value.hasValue = false;
  }
}
