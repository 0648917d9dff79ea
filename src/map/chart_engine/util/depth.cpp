#include "map/chart_engine/util/depth.h"

#include <algorithm>
#include <charconv>
#include <cmath>

namespace chart {
namespace {

/** How many of each make a metre. The two formats were compiled with different fathoms. */
struct tFactors {
  double feet, fathoms;

  double Of(tUnit unit) const {
    return unit == tUnit::Feet ? feet : unit == tUnit::Fathoms ? fathoms : 1;
  }
  double Convert(double depth, tUnit from, tUnit to) const {
    return from == to ? depth : depth / Of(from) * Of(to);
  }
};
constexpr tFactors kNv2{3.280839895, 0.54701999};
constexpr tFactors kLegacy{1 / double{0.3048f}, 1 / double{1.8281f}};

tSounding Split(double size, tUnit unit, bool drying, bool deep) {
  const int parts = unit == tUnit::Fathoms ? 6 : 10;
  const auto hundredths = static_cast<int64_t>(std::min(size, 1e9) * (100 * parts) + 0.5);
  // Less than there is of a depth, and more of a height that may be just under water.
  const int64_t all = (hundredths + (drying ? 99 : 0)) / 100;
  return {static_cast<int>(all / parts), deep ? 0 : static_cast<int>(all % parts), drying};
}

constexpr double kDeepMetres = 30;

std::string_view Trimmed(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(' '), text.size()));
  return text.substr(0, text.find_last_not_of(' ') + 1);
}

std::optional<tUnit> ParseUnit(std::string_view name) {
  if (name.empty() || name == "MT") return tUnit::Metres;
  if (name == "FT" || name == "'") return tUnit::Feet;
  if (name == "FM" || name == "FMS") return tUnit::Fathoms;
  return {};
}

}  // namespace

double ConvertDepth(double depth, tUnit from, tUnit to) { return kNv2.Convert(depth, from, to); }

tSounding SplitSounding(double depth, tUnit from, tUnit shown) {
  const double value = ConvertDepth(depth, from, shown);
  const bool isDrying = value < 0;
  const bool isDeep = value > kDeepMetres * kNv2.Of(shown);
  return Split(std::abs(value), shown, isDrying, isDeep);
}

std::optional<tSounding> ParseSounding(std::string_view text, tUnit shown) {
  constexpr size_t kLongest = 19;
  text = Trimmed(text.substr(0, kLongest));
  const bool drying = text.starts_with('-');
  text.remove_prefix(drying);
  const std::string_view digits = text.substr(0, text.find_first_not_of("0123456789."));
  const auto unit = ParseUnit(Trimmed(text.substr(digits.size())));
  double size = 0;
  const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), size);
  if (!unit || error != std::errc() || end != digits.data() + digits.size()) return {};
  size = kLegacy.Convert(size, *unit, shown);
  return Split(size, shown, drying, size > kDeepMetres * kLegacy.Of(shown));
}

}  // namespace chart
