#pragma once

#include <array>

/** The sonar's two channels. The low frequency reaches deeper, the high one shows more detail. */
enum tFrequency : int { k50kHz = 0, k200kHz = 1 };
constexpr tFrequency kFrequencies[] = {k50kHz, k200kHz};

constexpr tFrequency OtherThan(tFrequency frequency) {
  return frequency == k50kHz ? k200kHz : k50kHz;
}

template <class T>
using tPerFrequency = std::array<T, 2>;

/** Sensitivity, colorline and colours are set apart for each way of showing echoes. */
enum tDisplayKind : int { kChartDisplay = 0, kFlasherDisplay = 1, kIceFlasherDisplay = 2 };
constexpr int kDisplayKinds = 3;

template <class T>
using tPerDisplay = std::array<T, kDisplayKinds>;
