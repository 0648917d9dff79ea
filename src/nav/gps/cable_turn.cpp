#include "nav/gps/cable_turn.h"

#include <cmath>

#include "core/geo/great_circle.h"
#include "core/lengths.h"

namespace {

std::string HandOf(std::string_view letters, const std::string& time) {
  return std::string(letters) + std::to_string(time.size());
}

/** Above 0 when a time of day, "hhmmss.ss", is later than another; 0 when one is missing. */
double Progress(std::optional<double> from, std::optional<double> to) {
  constexpr double kDay = 240000;
  return from && to ? std::remainder(*to - *from, kDay) : 0;
}

}  // namespace

bool tCableTurn::IsHis(const tRmc& said, std::string_view letters, std::int64_t nowMs) {
  constexpr int kLostMs = 3000, kOthersMs = 4000;
  if (!said.valid) lostUntilMs = nowMs + kLostMs;
  if (nowMs >= endsMs) {
    othersUntilMs = 0;  // one alone tells no time either when he has lost his position
    return true;
  }
  const auto now = tNmeaFields::NumberIn(said.time);
  const bool isHis = Progress(time, now) > 0 &&
                     (nowMs >= othersUntilMs || (said.valid && HandOf(letters, said.time) == hand));
  // With its first position a cold receiver puts its clock right.
  if (hasFix ? !isHis : now == time) othersUntilMs = nowMs + kOthersMs;
  return isHis || !hasFix;
}

/** Some receivers send it before their RMC, others after it, and gateways put the two together from different
 *  moments: so what is written in his hand goes on from his last one. */
bool tCableTurn::IsHis(const tGga& said, const tGga* last, std::string_view letters,
                       std::int64_t nowMs) const {
  constexpr double kRounding = 2 / kMetresPerNauticalMile;
  if (nowMs >= othersUntilMs || !place) return true;
  if (!said.position) return false;
  const auto now = tNmeaFields::NumberIn(said.time);
  const auto before = last ? tNmeaFields::NumberIn(last->time) : time;
  if (Progress(before, now) > 0 && HandOf(letters, said.time) == hand) return true;
  return Progress(time, now) == 0 && RhumbDistanceNm(*place, *said.position) < kRounding;
}

/** "No fix" is the word of the one whose RMC says so, too. */
bool tCableTurn::IsHis(const tGsa& said, std::int64_t nowMs) const {
  return said.fixType != tGsa::kNoFix || nowMs >= lostUntilMs;
}

void tCableTurn::Keep(const tRmc& said, std::string_view letters, bool isFix, std::int64_t nowMs) {
  constexpr int kTurnMs = 2500;
  constexpr double kMinute = 100;  // some tell no seconds
  const auto now = tNmeaFields::NumberIn(said.time);
  if (std::fmod(Progress(time, now), kMinute) != 0) endsMs = nowMs + kTurnMs;
  if (now) time = now;
  hand = HandOf(letters, said.time);
  place = said.position;
  hasFix = isFix;
}
