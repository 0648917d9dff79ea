#pragma once

#include <vector>

#include "instruments/gauges/dial_info.h"

struct tDialTick {
  double degrees = 0;
  bool isMajor = false;
  tString label;
};

/** Where the values of a dial lie. Angles are degrees clockwise from the top. */
class tDialScale {
 public:
  static constexpr int kMostTicks = 400;

  explicit tDialScale(const tDialInfo& info) : info(info) {}

  /** From the first value to the last, in the direction in which they grow. */
  double Sweep() const;
  bool IsAngleInRange(int degrees) const;
  /** Not brought into one turn. */
  double AngleOf(double value) const;
  /** Labels leave out three zeros. */
  bool CountsThousands() const;
  std::vector<tDialTick> Ticks() const;

 private:
  void Label(std::vector<tDialTick>& ticks, const std::vector<std::int64_t>& values) const;

  const tDialInfo& info;
};
