#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "map/chart_engine/catalogue/names.h"

/** What the classes and attributes of chart features are: the tables of assets/catalogue. Texts are
 *  ISO 8859-1, as those of the charts are. */
namespace chart {

struct tClassInfo {
  std::string_view acronym = "undef ";
  tGroup group{};
  std::string_view shapes;  // of "PLA"
  std::string_view name = "Unknown code";
  std::string_view definition = "UNKNOWN S57 CODE";
  /** In the order in which a feature stores them; at most 64. */
  std::vector<tAttribute> attributes;
};

struct tAttributeInfo {
  std::string_view acronym;
  /** How a value is stored: docs/chart_files.md. 0 for a number that is no attribute. */
  char type = 0;
  tUnit unit = tUnit::None;
  enum class tMeasure { Nothing, Height, Depth, Position } measure{};
  int divisor = 0;
  /** How a figure is called, to be translated; nothing for all else. */
  std::string_view caption;
  /** Of the types E and L, by value. */
  std::vector<std::string> values;
};

const tClassInfo& InfoOf(tClass objectClass);
const tAttributeInfo& InfoOf(tAttribute attribute);

std::optional<tClass> FindClass(std::string_view acronym);
std::optional<tAttribute> FindAttribute(std::string_view acronym);

constexpr std::string_view kNotAvailableText = "Data not available";
constexpr std::string_view kUnknownText = "Unknown";

/** Empty for a value that has no meaning. */
std::string_view ValueText(tAttribute attribute, uint8_t value);
/** Empty for degrees, and for no unit. */
std::string_view UnitName(tUnit unit);

}  // namespace chart
