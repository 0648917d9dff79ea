#include "map/chart_engine/tides/harmonic_curve.h"

#include "core/kernel_lock.h"
#include "core/little_endian.h"

namespace chart {
namespace {

constexpr size_t kMostConstituents = 150;
constexpr tMoment kResolution = 15;
constexpr tMoment kLongestSearch = 60 * kDay;
constexpr double kFastestSlowTerm = 6e-6;  // radians a second

/** `rising` is below 0 at `from` and above it at `to`. */
tMoment Root(tMoment from, tMoment to, auto rising) {
  while (to - from > kResolution) {
    const tMoment middle = from + (to - from) / 2;
    const double value = rising(middle);
    if (value == 0) return middle;
    (value < 0 ? from : to) = middle;
  }
  return to;
}

/** Goes smoothly from 0 to 1 while x goes from -1 to 1; and its first two derivatives. */
std::array<double, 3> BlendWeights(double x) {
  const double square = x * x;
  return {x * (square * (3 * square - 10) + 15) / 16 + 0.5, 15.0 / 16 * (square - 1) * (square - 1),
          3.75 * x * (square - 1)};
}

}  // namespace

std::optional<tHarmonicCurve> tHarmonicCurve::Of(const tStationSource& source,
                                                 const tLayout& layout) {
  const auto head = source.tables.Block(0);
  if (!head || head->size() < 12) return {};
  const int64_t row = int64_t{source.year} - LoadLittle<uint32_t>(&(*head)[0]);
  const int64_t years = LoadLittle<uint32_t>(&(*head)[4]);
  const size_t known = LoadLittle<uint32_t>(&(*head)[8]);
  if (row < 0 || row >= years || known > kMostConstituents || layout.constituents > known)
    return {};

  const tStationData& data = source.measured;
  tHarmonicCurve curve;
  curve.zone = data.ZoneSeconds();
  curve.mean = data.Number(layout.offset) * layout.unit;
  curve.isSquared = layout.isSquared;
  curve.hasYear = {row > 0, true, row + 1 < years};
  for (int i = 0; i < 4; ++i) curve.yearStart[i] = StartOfYear(source.year - 1 + i);

  double nextYearsSum = 0;
  for (size_t i = 0; i < layout.constituents; ++i) {
    const double amplitude = data.Number(layout.offset + 4 + 8 * i) * layout.unit;
    if (amplitude == 0) continue;
    const auto block = source.tables.Block(static_cast<uint16_t>(i + 1));
    if (!block) return {};
    const auto number = [&](int64_t at) { return PackedFloat(*block, at).value_or(NAN); };
    const auto argument = [&](int64_t year) { return number(4 + 8 * year) * kRadiansInDegree; };
    const double factor = number(8 + 8 * row);
    curve.terms.push_back({amplitude * factor,
                           number(0) * kRadiansInDegree / kHour,
                           data.Number(layout.offset + 8 + 8 * i) * kRadiansInDegree,
                           {argument(row - 1), argument(row), argument(row + 1)}});
    curve.largestSum += amplitude * factor;
    nextYearsSum += amplitude * number(8 + 8 * (row + 1));
  }
  curve.largestSum = std::max(curve.largestSum, nextYearsSum);
  if (!(curve.largestSum > 0)) return {};
  for (tTerm& term : curve.terms) term.share /= curve.largestSum;
  return curve;
}

double tHarmonicCurve::SumFor(int yearIndex, tMoment time, int order, double fastest) const {
  KernelSafePoint();
  const double seconds = static_cast<double>(time - yearStart[yearIndex]);
  double sum = 0;
  for (const tTerm& term : terms) {
    if (term.radiansPerSecond >= fastest) continue;
    double amplitude = term.share;
    for (int i = 0; i < order; ++i) amplitude *= term.radiansPerSecond;
    const double phase = seconds * term.radiansPerSecond + term.argument[yearIndex] - term.lag;
    sum += amplitude * std::cos(phase + order * std::numbers::pi / 2);
  }
  return sum;
}

double tHarmonicCurve::Blended(int earlierYear, tMoment time, int order) const {
  const auto weights = BlendWeights(double(time - zone - yearStart[earlierYear + 1]) / kHour);
  double sum = SumFor(earlierYear, time, order), scale = 1;
  for (int j = 0; j <= order; ++j, scale /= kHour) {
    const int ways = order == 2 && j == 1 ? 2 : 1;
    const double step =
        SumFor(earlierYear + 1, time, order - j) - SumFor(earlierYear, time, order - j);
    sum += ways * scale * weights[j] * step;
  }
  return sum;
}

double tHarmonicCurve::Swing(tMoment time, int order) const {
  const tMoment universal = time - zone;
  for (int year = 0; year < 3; ++year) {
    if (universal < yearStart[year] || universal >= yearStart[year + 1] || !hasYear[year]) continue;
    if (year > 0 && hasYear[year - 1] && universal <= yearStart[year] + kHour) {
      return Blended(year - 1, time, order);
    }
    if (year < 2 && hasYear[year + 1] && universal >= yearStart[year + 1] - kHour) {
      return Blended(year, time, order);
    }
    return SumFor(year, time, order);
  }
  return NAN;
}

double tHarmonicCurve::Scaled(double swing) const {
  const double sum = swing * largestSum;
  return mean + (isSquared ? std::copysign(std::sqrt(std::abs(sum)), sum) : sum);
}

double tHarmonicCurve::SlowSwing(tMoment time) const {
  return SumFor(1, time, 0, kFastestSlowTerm);
}

double tHarmonicCurve::Bound(int order) const {
  double sum = 0;
  for (const tTerm& term : terms)
    sum += std::abs(term.share * std::pow(term.radiansPerSecond, order));
  return 1.1 * sum;
}

std::optional<tHarmonicCurve::tTurn> tHarmonicCurve::NextTurn(tMoment after) const {
  const double steepest = Bound(2), sharpest = Bound(3);
  if (!(sharpest > 0)) return {};
  const tMoment end = after + kLongestSearch;
  const auto slopeFrom = [&](tMoment& time) {
    double slope;
    while ((slope = Swing(time, 1)) == 0 && time < end) time += kResolution;
    return slope;
  };

  tMoment time = after;
  double slope = slopeFrom(time);
  const bool isHigh = slope > 0;
  const double sign = isHigh ? -1 : 1;
  while (time < end && !std::isnan(slope)) {
    // So long the slope can't reach 0, nor turn round and come back to it.
    const double bend = sign * Swing(time, 2);
    const tMoment toZero = WholeSeconds(std::abs(slope) / steepest);
    const tMoment toTurn = WholeSeconds(std::abs(bend) / sharpest);
    tMoment next =
        time + std::max(bend < 0 ? toZero + toTurn : std::max(toZero, toTurn), kResolution);
    slope = slopeFrom(next);
    if (sign * slope > 0) {
      return tTurn{Root(time, next, [&](tMoment t) { return sign * Swing(t, 1); }), isHigh};
    }
    time = next;
  }
  return {};
}

std::optional<tMoment> tHarmonicCurve::ChangeOfSign(tMoment from, tMoment to) const {
  const double first = At(from), last = At(to);
  if (first == last || !(first * last <= 0)) return {};
  if (first == 0 || last == 0) return first == 0 ? from : to;
  return Root(from, to, [&](tMoment time) { return first < 0 ? At(time) : -At(time); });
}

}  // namespace chart
