#pragma once

/** What a sensor says at a moment. */
struct tReading {
  float value = 0;
  bool isValid = false;

  bool operator==(const tReading&) const = default;
};

/** The last that a sensor said. Who falls silent leaves his last figure, which blinks. */
struct tKeptReading : tReading {
  bool hasValue = false;

  void Take(const tReading& now) {
    isValid = now.isValid;
    if (!isValid) return;
    value = now.value;
    hasValue = true;
  }
};
