#pragma once

#include <optional>
#include <vector>

#include "map/chart_engine/features/feature_walk.h"

namespace chart {

/** Where an annotation's text stands at one level. */
struct tPlacement {
  int alignment = 0;
  bool hidden = false;
  int direction = 0;
  bool dotted = false;
  int rotation = 0;
  int size = 0;   // 1 is the large face
  tPoint offset;  // pixels

  bool operator==(const tPlacement&) const = default;
};

struct tValue {
  enum class tState { Known, NotAvailable, Unknown };

  tAttribute attribute{};
  tState state = tState::Known;
  /** Of a number, with its unit; or the code of a text. */
  double number = 0;
  tUnit unit = tUnit::None;
  /** The one or several choices, the characters, or the placements as they are stored. */
  std::span<const uint8_t> bytes = {};
};

/** The attributes of one feature, decoded when the first is asked for. One of these serves many
 *  features in turn. Damage loses the values from there on. */
class tAttributes {
 public:
  explicit tAttributes(tChartBytes& bytes) : bytes(bytes) {}
  /** Both must stay as they are while it is asked. */
  void Use(const tLayer& layer, const tFeature& feature);

  /** In the order of the class's list. */
  std::span<const tValue> All();
  /** Null when it is not stored. */
  const tValue* Find(tAttribute attribute);

  /** These answer only with what is known: else nothing, or the choice 0. */
  std::span<const uint8_t> Choices(tAttribute attribute);
  int Choice(tAttribute attribute);
  std::optional<double> Number(tAttribute attribute);
  /** One for each level of the feature, from the highest down. */
  std::vector<tPlacement> Placements();

 private:
  void Decode();
  /** Takes the value off the front of the bytes. */
  std::optional<tValue> Take(tAttribute attribute, std::span<const uint8_t>& rest) const;
  int Levels() const;

  tChartBytes& bytes;
  const tLayer* layer = nullptr;
  const tFeature* feature = nullptr;
  bool decoded = true;
  std::vector<uint8_t> block;
  std::vector<tValue> values;
};

}  // namespace chart
