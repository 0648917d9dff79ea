#pragma once

/** What a sensor says at a moment. */
struct tReading {
  float value = 0;
  bool isValid = false;

  bool operator==(const tReading&) const = default;
};
