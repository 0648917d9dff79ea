#pragma once

#include <cstdint>
#include <span>

#include "core/byte_array.h"
#include "core/stream.h"

/** How the sonar log keeps the echoes of a ping in a record of fixed size: as the largest
 *  coefficients of a wavelet transform, one byte each, with the zeros between them counted. What
 *  does not fit is the finest detail. A ping is worked on in blocks of 1024 values, each an echo
 *  byte times 256. */
constexpr int kEchoBlock = 1024;

/** Stretches or thins out the bytes to the length of `target`, without mixing neighbours. */
void ResampleEcho(std::span<const std::uint8_t> source, std::span<std::int32_t> target);

/** Writes exactly `budget` bytes. Values that end inside a block are filled up with zeros. */
void CompressEcho(std::span<const std::int32_t> values, int budget, tStream& stream);
/** Reads `budget` bytes and gives `count` echoes; none for sizes that no log record has. */
tByteArray DecompressEcho(tStream& stream, int budget, int count);

enum class tWavelet { Forward, Inverse };
/** The Daubechies-4 transform in whole numbers, in place; the length is a power of two. */
void WaveletTransform(std::span<std::int32_t> values, tWavelet direction);
