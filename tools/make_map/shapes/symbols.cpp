#include "make_map/shapes/symbols.h"

#include <cmath>
#include <stdexcept>

#include "graphics/colours.h"
#include "graphics/map_colours.h"

namespace mapmaker {
namespace {

constexpr int kPictureSize = 9;

struct tPicture {
  std::string_view name;
  std::string_view rows;  // from the top, a blank between them
};
constexpr tPicture kPictures[] = {
    {"fork",
     "#.#.#..## #.#.#..## #.#.#..## #####..## .###...## ..#....## ..#.....# ..#.....# ..#.....#"},
    {"cup",
     "..#.#.... ......... #######.. ######### #######.# ######### .#####... ......... ########."},
    {"glass",
     "######### .#######. ..#####.. ...###... ....#.... ....#.... ....#.... ....#.... ..#####.."},
    {"bed",
     "......... #........ #.##..... #.##.#### #....#### ######### ######### #.......# #.......#"},
    {"bag",
     "...###... ..#...#.. ..#...#.. ######### ##.###.## ######### ######### ######### #########"},
    {"pump",
     ".#####... .#...#.#. .#...#..# .#####..# .######.# .#####.## .#####.## .#####... #######.."},
    {"cross",
     "...###... ...###... ...###... ######### ######### ######### ...###... ...###... ...###..."},
    {"coin",
     "....#.... ..#####.. .##.#.... .##.#.... ..#####.. ....#.##. ....#.##. ..#####.. ....#...."},
    {"letter",
     "......... ######### ##.....## #.#...#.# #..#.#..# #...#...# #.......# ######### ........."},
    {"shield",
     "######### ######### ####.#### ###...### ####.#### .#######. .#######. ..#####.. ....#...."},
    {"book",
     "......... ####.#### #..#.#..# ####.#### #..#.#..# ####.#### ####.#### ...###... ........."},
    {"hall",
     "....#.... ..#####.. ######### ......... .#..#..#. .#..#..#. .#..#..#. ......... #########"},
    {"star",
     "....#.... ....#.... ...###... ######### .#######. ..#####.. ..#####.. .###.###. .#.....#."},
    {"anchor",
     "...###... ...#.#... ...###... ....#.... ..#####.. ....#.... #...#...# ##..#..## .#######."},
    {"light",
     "#..###..# .#.#.#.#. ...###... ......... ...###... ...###... ..#####.. ..#####.. .#######."},
    {"train",
     ".#######. .#.....#. .#.....#. .#######. .#.###.#. .#######. ......... ..#...#.. .#.....#."},
    {"tree",
     "....#.... ...###... ..#####.. ...###... ..#####.. .#######. ######### ....#.... ....#...."},
    {"peak",
     "......... ....#.... ...###... ...###... ..#####.. ..#####.. .#######. ######### ........."},
};

/** `colourAt` is asked with pixels from the middle. */
tSymbol Square(int size, auto colourAt) {
  tSymbol symbol{size, size, {size / 2, size / 2}};
  for (int i = 0; i < size * size; ++i) {
    symbol.pixels.push_back(colourAt(i % size - size / 2, i / size - size / 2));
  }
  return symbol;
}

}  // namespace

tSymbol DotSymbol(int diameter, int colour) {
  return Square(diameter, [&](int x, int y) -> int {
    const double inside = diameter / 2.0 - std::hypot(x, y);
    return inside < 0 ? kNoColour : inside < 1 ? kMapInk : colour;
  });
}

tSymbol SignSymbol(std::string_view name, int colour) {
  const auto* picture = std::ranges::find(kPictures, name, &tPicture::name);
  if (picture == std::end(kPictures)) throw std::logic_error("no picture " + std::string(name));
  constexpr int kInner = kPictureSize / 2, kRim = kInner + 3;
  return Square(2 * kRim + 1, [&](int x, int y) -> int {
    const int out = std::max(std::abs(x), std::abs(y));
    const int fromCorner = 2 * kRim - std::abs(x) - std::abs(y);
    if (fromCorner < 2) return kNoColour;
    if (out == kRim || fromCorner == 2) return kMapHalo;
    if (out > kInner) return colour;
    const bool isSet = picture->rows[(y + kInner) * (kPictureSize + 1) + x + kInner] == '#';
    return isSet ? kMapSignInk : colour;
  });
}

}  // namespace mapmaker
