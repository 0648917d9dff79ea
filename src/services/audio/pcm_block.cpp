#include "services/audio/pcm_block.h"

#include <algorithm>

#include "core/little_endian.h"

std::vector<std::int16_t> ConvertToStereo16(const tPcmBlock& block) {
  const std::size_t width = block.bitsPerSample == 8 ? 1 : 2;
  const std::size_t copies = block.channels == 1 ? 2 : 1;
  std::vector<std::int16_t> samples;
  samples.reserve(block.bytes.size() / width * copies);
  for (std::size_t at = 0; at + width <= block.bytes.size(); at += width) {
    const std::uint8_t* bytes = &block.bytes[at];
    const int sample = width == 1 ? (*bytes - 128) * 256 : LoadLittle<std::int16_t>(bytes);
    samples.insert(samples.end(), copies, static_cast<std::int16_t>(sample));
  }
  samples.resize(samples.size() / 2 * 2);
  return samples;
}

std::array<std::uint8_t, 44> WriteWavHeader(int framesPerSecond, int channels, int bitsPerSample,
                                            std::uint32_t frames) {
  const auto frameBytes = static_cast<std::uint32_t>(channels * bitsPerSample / 8);
  const std::uint32_t dataBytes = frames * frameBytes;
  std::array<std::uint8_t, 44> header;
  std::uint8_t* at = header.data();
  const auto text = [&](const char* four) { at = std::copy_n(four, 4, at); };
  const auto number = [&](auto value) {
    StoreLittle(at, value);
    at += sizeof value;
  };
  text("RIFF");
  number(dataBytes + 36);
  text("WAVE");
  text("fmt ");
  number(std::uint32_t{16});
  number(std::uint16_t{1});  // plain samples
  number(static_cast<std::uint16_t>(channels));
  number(static_cast<std::uint32_t>(framesPerSecond));
  number(static_cast<std::uint32_t>(framesPerSecond) * frameBytes);
  number(static_cast<std::uint16_t>(frameBytes));
  number(static_cast<std::uint16_t>(bitsPerSample));
  text("data");
  number(dataBytes);
  return header;
}
