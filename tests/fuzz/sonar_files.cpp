// links: sonar
#include "fuzz/fuzz.h"
#include "sonar/chart/colour_map.h"
#include "sonar/chart/palette_file.h"
#include "sonar/engine/sonar_channel.h"
#include "sonar/player/log_reader.h"

namespace {

std::string LogOf(const tSonarLogHeader& log) {
  tSonarPingHeader ping{{2, 60},  {30, true}, false, {18.0F}, 3.0F,
                        {{1, 2}}, 4.0F,       29.0F, 70,      {{3, 1}}};
  tByteArray bytes = log.Encode();
  const tByteArray record = EncodePing(log, ping, tByteArray(50, 99));
  for (int i = 0; i < 3; ++i) bytes.insert(bytes.end(), record.begin(), record.end());
  return {bytes.begin(), bytes.end()};
}

}  // namespace

/** Whatever plays gets onto the chart. */
bool FuzzSonarLog(std::span<const std::uint8_t> bytes) {
  const tRefArray<std::uint8_t> file(static_cast<int>(bytes.size()));
  std::ranges::copy(bytes, file.Get());
  tSonarLogReader reader;
  if (bytes.empty() || !reader.Open(file, bytes.size() % 2 == 0)) return true;
  tSonarChannel channel(k200kHz);
  const tSonarSettings settings;
  for (int i = 0; i < 5; ++i) {
    const auto ping = reader.Next();
    if (!ping) return true;
    tEchoes echoes;
    PlaceSamples(ping->samples, ping->span, echoes, {0, settings.range.lowerLimit});
    const int bottom = channel.Process(echoes, tKnownOfPing{ping->depth}, settings).column.bottom;
    if (ping->samples.empty() || bottom < 0 || bottom > kPingSamples) return false;
  }
  return true;
}
FUZZ(FuzzSonarLog, {LogOf({120, 0}), LogOf({100, 1024})})

bool FuzzSonarPalette(std::span<const std::uint8_t> bytes) {
  const auto file = ReadPaletteFile(bytes);
  return !file || std::ranges::all_of(file->palettes.regions, [](const tSonarPalette& palette) {
    return palette.IsDefined() && palette.lineIndex < kSonarColours;
  });
}
FUZZ(FuzzSonarPalette, {std::string("\2\0\0\0\1\0\1\0\2\0\0\0\2\0\2\0\2\0", 18) +
                        std::string(24, 'c') + std::string("\0\0rgb\0\x10\0RGB\0\xFF\0rgb\0", 18)})
