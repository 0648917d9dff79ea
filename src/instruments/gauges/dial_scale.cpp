#include "instruments/gauges/dial_scale.h"

#include <algorithm>
#include <cmath>

#include "core/text/number_text.h"

namespace {

/** By tTickStyle: at the first value, at two ticks between, and at the last. */
constexpr const char* kLetters[] = {"    ", "E  F", "C  H", "D  U", "NESW"};

/** The first one above the value. */
std::int64_t NextMultiple(std::int64_t value, std::int64_t step) {
  const std::int64_t over = value % step;
  return value - over + (over < 0 ? 0 : step);
}

/** "1.5" of 1500. */
tString Thousands(std::int64_t value) {
  constexpr std::int64_t kParts[] = {1000, 100, 10};
  const auto* part = std::ranges::find_if(kParts, [=](auto part) { return value % part == 0; });
  return DecimalText(static_cast<double>(value) / 1000, static_cast<int>(part - kParts));
}

double WithinTurn(double degrees) { return degrees - 360 * std::floor(degrees / 360); }

}  // namespace

double tDialScale::Sweep() const {
  const double clockwise = static_cast<double>(info.endAngle) - info.startAngle;
  const double sweep = info.needledir == 0 ? clockwise : -clockwise;
  return sweep < 0 ? WithinTurn(sweep) : std::min(sweep, 360.0);
}

bool tDialScale::IsAngleInRange(int degrees) const {
  const double clockwise = static_cast<double>(degrees) - info.startAngle;
  return WithinTurn(info.needledir == 0 ? clockwise : -clockwise) <= Sweep();
}

double tDialScale::AngleOf(double value) const {
  const double span = static_cast<double>(info.maxValue) - info.minValue;
  const double way = span > 0 ? (value - info.minValue) / span * Sweep() : 0;
  return WithinTurn(info.startAngle) + (info.needledir == 0 ? way : -way);
}

bool tDialScale::CountsThousands() const {
  return info.majorStep >= 1000 || info.dialKind == tDialKind::Clock;
}

std::vector<tDialTick> tDialScale::Ticks() const {
  constexpr int kFinestPartOfMax = 200;
  const std::int64_t span = std::int64_t{info.maxValue} - info.minValue;
  const std::int64_t finest = std::max<std::int64_t>(
      {1, info.maxValue / kFinestPartOfMax, (span + kMostTicks - 1) / kMostTicks});
  const auto notFiner = [=](int step) { return NextMultiple(finest - 1, std::max(step, 1)); };
  const std::int64_t minorStep = notFiner(info.minorStep), majorStep = notFiner(info.majorStep);

  std::vector<tDialTick> ticks;
  std::vector<std::int64_t> values;
  for (std::int64_t value = info.minValue; value <= info.maxValue;) {
    const bool isMajor = value % majorStep == 0;
    if (isMajor || value % minorStep == 0) {
      ticks.push_back({AngleOf(static_cast<double>(value)), isMajor, {}});
      values.push_back(value);
    }
    value = std::min(NextMultiple(value, minorStep), NextMultiple(value, majorStep));
  }
  Label(ticks, values);
  return ticks;
}

void tDialScale::Label(std::vector<tDialTick>& ticks,
                       const std::vector<std::int64_t>& values) const {
  const auto style = static_cast<std::size_t>(info.tickstyle);
  const char* letters = kLetters[style < std::size(kLetters) ? style : 0];
  const auto lastMajor = std::ranges::count(ticks, true, &tDialTick::isMajor) - 1;
  // A scale that goes once round has its last value where the first one is, which may have a number.
  const bool beginsWithNumber = !ticks.empty() && ticks[0].isMajor && values[0] == info.minValue;
  const bool endsAtNumber = info.dialKind != tDialKind::Clock && Sweep() >= 360 && beginsWithNumber;
  const int parts = info.dialKind == tDialKind::Compass ? 4 : 3;

  int major = -1;
  for (std::size_t i = 0; i < ticks.size(); ++i) {
    if (!ticks[i].isMajor) continue;
    ++major;
    const bool isFirst = values[i] == info.minValue, isLast = values[i] == info.maxValue;
    if (info.dialKind == tDialKind::Clock && isFirst) continue;
    if (info.dialKind == tDialKind::Compass && isLast) continue;
    if (info.tickstyle == tTickStyle::Numbers) {
      if (endsAtNumber && isLast) continue;
      ticks[i].label = CountsThousands() ? Thousands(values[i]) : IntText(values[i]);
      continue;
    }
    int letter = isFirst ? 0 : isLast ? 3 : -1;
    for (int inner = 1; inner < parts && letter < 0; ++inner) {
      if (major == (lastMajor * inner + parts / 2) / parts) letter = inner;
    }
    if (letter >= 0 && letters[letter] != ' ') ticks[i].label = tString(tUnit(letters[letter]));
  }
}
