#pragma once

#include <cstdint>

/** A pixel: column to the right, row downward. Longer numbers keep their low 16 bits. */
struct tScreenPoint {
  int16_t x = 0;
  int16_t y = 0;

  constexpr tScreenPoint() = default;
  constexpr tScreenPoint(int32_t column, int32_t row)
      : x(static_cast<int16_t>(column)), y(static_cast<int16_t>(row)) {}

  bool operator==(const tScreenPoint&) const = default;

  constexpr tScreenPoint operator+(tScreenPoint other) const { return {x + other.x, y + other.y}; }
  constexpr tScreenPoint operator-(tScreenPoint other) const { return {x - other.x, y - other.y}; }
  constexpr tScreenPoint& operator+=(tScreenPoint other) { return *this = *this + other; }
  constexpr tScreenPoint& operator-=(tScreenPoint other) { return *this = *this - other; }
};
