// make_fill_patterns FOLDER OUT: draws the textures of
// FOLDER/<pattern>-<name>/<variant>-<name>.svg, as fill_pattern.h lays them out. Whatever covers
// half a pixel is ink.
#include <cstring>
#include <filesystem>
#include <map>

#include "drawing.h"
#include "graphics/assets/fill_pattern.h"
#include "tables.h"

static std::vector<uint8_t> Bits(const QImage& fine) {
  constexpr int kFine = tDrawing::kFine;
  int width = fine.width() / kFine, height = fine.height() / kFine;
  int rowBytes = (width + 7) / 8, unused = rowBytes * 8 - width;
  std::vector<uint8_t> bits(rowBytes * height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) {
      int covered = 0;
      for (int i = 0; i < kFine * kFine; ++i)
        covered += qAlpha(fine.pixel(x * kFine + i % kFine, y * kFine + i / kFine)) >= 128;
      int bit = unused + x;
      if (covered * 2 >= kFine * kFine) bits[y * rowBytes + bit / 8] |= 1 << bit % 8;
    }
  }
  return bits;
}

int main(int count, char** words) {
  if (count != 3) Fail("usage: make_fill_patterns FOLDER OUT");
  std::map<int, std::map<int, QImage>> patterns;
  for (auto& entry : std::filesystem::recursive_directory_iterator(words[1])) {
    if (entry.path().extension() != ".svg") continue;
    tDrawing drawing(entry.path());
    patterns[std::stoi(entry.path().parent_path().filename())][drawing.number] = drawing.Fine(0);
  }
  std::vector<uint8_t> data(16 + patterns.size() * sizeof(tFillPattern));
  uint32_t number = patterns.size();
  std::memcpy(data.data(), &number, sizeof number);
  size_t place = 16;
  for (auto& [name, variants] : patterns) {
    QSize size = variants.begin()->second.size();
    tFillPattern pattern{};
    pattern.number = name;
    pattern.width = size.width() / tDrawing::kFine;
    pattern.height = size.height() / tDrawing::kFine;
    pattern.variants = variants.size();
    pattern.firstByte = data.size();
    int next = 0;
    for (auto& [variant, fine] : variants) {
      if (variant != next++ || fine.size() != size)
        Fail("fill pattern " + std::to_string(name) + " has a gap or differs in size");
      auto bits = Bits(fine);
      pattern.bytesPerVariant = bits.size();
      data.insert(data.end(), bits.begin(), bits.end());
    }
    std::memcpy(&data[place], &pattern, sizeof pattern);
    place += sizeof pattern;
  }
  WriteFile(words[2], data);
}
