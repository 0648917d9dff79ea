#pragma once

#include <array>
#include <cstdint>
#include <vector>

/** Recorded sound. */
struct tPcmBlock {
  std::vector<std::uint8_t> bytes;
  int framesPerSecond = 8000;
  int bitsPerSample = 16;  // 8 or 16
  int channels = 2;        // 1 or 2
};

/** Its samples as the wave output takes them: 16 bits, left and right. */
std::vector<std::int16_t> ConvertToStereo16(const tPcmBlock& block);

/** What stands before the samples in a ".wav" file. */
std::array<std::uint8_t, 44> WriteWavHeader(int framesPerSecond, int channels, int bitsPerSample,
                                            std::uint32_t frames);
