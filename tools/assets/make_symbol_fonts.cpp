// make_symbol_fonts FOLDER OUT: draws the chart symbols of FOLDER/<font>-<name>/<code>-<name>.svg,
// as symbol_font.h lays them out, in the colours of FOLDER/colours.tsv.
//
// A buoy is drawn once for all its colours: its svg element says data-paints="W R BYB R|W ...", and
// the shape is filled with #ff00ff. Each paint makes one symbol, with the code after the one
// before. A paint's letters are the bands from the top down, or with a bar between them the stripes
// from left to right: W white, R red, G green, Y yellow, B black, O brown or orange, A grey.
//
// An OUT that ends in ".h" gets the symbols' names instead: 20-near/37-can-buoy.svg is kNearCanBuoy.
#include <algorithm>
#include <array>
#include <cstring>
#include <filesystem>
#include <map>

#include "drawing.h"
#include "graphics/assets/symbol_font.h"
#include "tables.h"

constexpr int kColours = 16, kPaint = kColours;  // the paint's own colour comes after the chart's
using tPalette = std::array<QRgb, kColours + 1>;

static tPalette ReadPalette(const std::string& path) {
  tPalette palette{};
  for (auto& row : ReadTable(path, 3)) {
    if (row[1] != "-") palette.at(std::stoi(row[0])) = 0xFF000000 | std::stoul(row[1], nullptr, 16);
  }
  palette[kPaint] = 0xFFFF00FF;
  return palette;
}

static int Nearest(const tPalette& palette, QRgb colour) {
  if (qAlpha(colour) < 128) return tSymbolFont::kClear;
  auto distance = [&](QRgb other) {
    int red = qRed(other) - qRed(colour), green = qGreen(other) - qGreen(colour);
    int blue = qBlue(other) - qBlue(colour);
    return qAlpha(other) ? red * red + green * green + blue * blue : 1 << 30;
  };
  return std::ranges::min_element(palette, {}, distance) - palette.begin();
}

/** Chart colours by row from the top; a pixel has the one that covers most of it. */
using tCell = std::vector<std::vector<int>>;

static tCell Draw(const QImage& fine, const tPalette& palette) {
  constexpr int kFine = tDrawing::kFine;
  tCell cell(fine.height() / kFine, std::vector<int>(fine.width() / kFine));
  for (int y = 0; y < int(cell.size()); ++y) {
    for (int x = 0; x < int(cell[y].size()); ++x) {
      int covered[kColours + 1] = {};
      for (int i = 0; i < kFine * kFine; ++i)
        ++covered[Nearest(palette, fine.pixel(x * kFine + i % kFine, y * kFine + i / kFine))];
      cell[y][x] = std::max_element(std::begin(covered), std::end(covered)) - covered;
    }
  }
  return cell;
}

static tCell Painted(tCell cell, std::string bands) {
  static const std::map<char, int> colours = {
      {'W', tSymbolFont::kWhitePaint}, {'R', 9}, {'G', 10}, {'Y', 11},
      {'B', tSymbolFont::kBlackPaint}, {'O', 1}, {'A', 8}};
  bool stripes = std::erase(bands, '|');
  int first = 1 << 30, last = -1;
  auto each = [&](auto visit) {
    for (int y = 0; y < int(cell.size()); ++y) {
      for (int x = 0; x < int(cell[y].size()); ++x) {
        if (cell[y][x] == kPaint) visit(cell[y][x], stripes ? x : y);
      }
    }
  };
  each([&](int, int along) { first = std::min(first, along), last = std::max(last, along); });
  each([&](int& pixel, int along) {
    pixel = colours.at(bands[(along - first) * bands.size() / (last - first + 1)]);
  });
  return cell;
}

/** "CanBuoy" for "37-can-buoy". */
static std::string NameOf(const std::filesystem::path& file) {
  std::string name;
  for (const char letter : file.stem().string()) {
    if (std::isdigit(letter)) continue;
    const bool begins = name.ends_with('-');
    if (begins) name.pop_back();
    name += begins ? char(std::toupper(letter)) : letter;
  }
  return name;
}

static void WriteNames(const std::vector<std::filesystem::path>& files, const char* out) {
  std::map<std::pair<int, int>, std::string> names;
  for (auto& file : files) {
    auto font = file.parent_path().filename();
    names[{std::stoi(font), std::stoi(file.filename())}] = NameOf(font) + NameOf(file);
  }
  std::ostringstream text;
  text << "// From the names in assets/chart.\n#pragma once\n\n"
          "#include \"map/chart_engine/symbols/symbol.h\"\n\n"
          "namespace chart {\nenum tSymbol : std::uint16_t {\n";
  for (auto& [place, name] : names)
    text << "  k" << name << " = " << place.first << " << 8 | " << place.second << ",\n";
  text << "};\n}\n";
  auto said = text.str();
  WriteFile(out, {said.begin(), said.end()});
}

int main(int count, char** words) {
  if (count != 3) Fail("usage: make_symbol_fonts FOLDER OUT");
  std::vector<std::filesystem::path> files;
  for (auto& entry : std::filesystem::recursive_directory_iterator(words[1])) {
    if (entry.path().extension() == ".svg") files.push_back(entry.path());
  }
  if (std::string(words[2]).ends_with(".h")) return WriteNames(files, words[2]), 0;

  auto palette = ReadPalette(std::string(words[1]) + "/colours.tsv");
  struct tSymbol {
    tCell cell;
    QPoint hot;
    std::string path;
    std::string Size() const {
      return std::to_string(cell[0].size()) + " x " + std::to_string(cell.size());
    }
  };
  std::map<int, std::map<int, tSymbol>> fonts;
  for (auto& file : files) {
    tDrawing drawing(file);
    auto& font = fonts[std::stoi(file.parent_path().filename())];
    int code = drawing.number;
    std::istringstream paints(drawing.Said("data-paints", "W"));
    for (std::string paint; paints >> paint;) {
      for (int turn = 0; turn < drawing.turns; ++turn) {
        auto cell = Painted(Draw(drawing.Fine(turn), palette), paint);
        if (!font.try_emplace(code++, tSymbol{cell, drawing.hot, drawing.path}).second)
          Fail(drawing.path + ": the code is taken");
      }
    }
  }

  std::vector<uint8_t> data(16 + fonts.size() * sizeof(tSymbolFont));
  uint32_t number = fonts.size();
  std::memcpy(data.data(), &number, sizeof number);
  size_t place = 16;
  for (auto& [name, symbols] : fonts) {
    auto& first = symbols.begin()->second;
    tSymbolFont font{};
    font.number = name;
    font.width = first.cell[0].size();
    font.height = first.cell.size();
    font.symbols = symbols.rbegin()->first + 1;
    font.bytesPerRow = (font.width + 7) / 8 * 4;
    font.bytesPerSymbol = font.bytesPerRow * font.height;
    std::vector<uint8_t> pixels(font.symbols * font.bytesPerSymbol, tSymbolFont::kClear * 0x11);
    std::vector<tSymbolFont::tAnchor> anchors(font.symbols);
    for (auto& [code, symbol] : symbols) {
      if (symbol.Size() != first.Size())
        Fail(symbol.path + " is " + symbol.Size() + " pixels, but " + first.path + " is " +
             first.Size() + ": all of a folder are of one size");
      anchors[code] = {int16_t(symbol.hot.x()), int16_t(font.height - 1 - symbol.hot.y())};
      for (int y = 0; y < font.height; ++y) {
        for (int x = 0; x < font.width; ++x) {
          int row = font.height - 1 - y;
          auto& pair = pixels[code * font.bytesPerSymbol + row * font.bytesPerRow + x / 2];
          pair = x % 2 ? (pair & 0xF0) | symbol.cell[y][x] : (pair & 0x0F) | symbol.cell[y][x] << 4;
        }
      }
    }
    font.firstByte = data.size();
    data.insert(data.end(), pixels.begin(), pixels.end());
    data.resize((data.size() + 3) / 4 * 4);
    font.firstAnchor = data.size();
    auto bytes = reinterpret_cast<const uint8_t*>(anchors.data());
    data.insert(data.end(), bytes, bytes + anchors.size() * sizeof anchors[0]);
    std::memcpy(&data[place], &font, sizeof font);
    place += sizeof font;
  }
  WriteFile(words[2], data);
}
