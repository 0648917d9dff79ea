#pragma once

/** The angle of a text along the same line that does not stand on its head: -90 to 90 degrees. */
constexpr int Upright(int degrees) {
  if (degrees > 90) return degrees - (degrees + 89) / 180 * 180;
  if (degrees < -90) return degrees + (89 - degrees) / 180 * 180;
  return degrees;
}
