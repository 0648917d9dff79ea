#include <cmath>
#include <cstdio>
#include <memory>
#include <stdexcept>

// After <cstdio>, which it needs.
#include <jpeglib.h>

#include "make_map/shapes/layers.h"
#include "make_map/shapes/plane.h"
#include "make_map/world/world.h"
#include "make_map/writer/tile_coding.h"

namespace mapmaker {
namespace {

constexpr int kChannels = 3;
constexpr int kColumns = 10, kRows = 10;
constexpr int kTileMetres = kMercatorPeriod / kColumns;
constexpr int kTilePixels = 208;  // as fine as the source
constexpr float kCompression = 10;
/** Closer in, one of its pixels would be wider than a finger. */
constexpr double kSmallestScale = 1000;

/** The whole earth in even steps of longitude and latitude, from the north-west. */
class tGlobe {
 public:
  tGlobe() {
    const std::string path = "/usr/share/xplanet/images/earth.jpg";
    const std::unique_ptr<FILE, int (*)(FILE*)> file(std::fopen(path.c_str(), "rb"), std::fclose);
    if (!file) throw std::runtime_error("cannot read " + path + " (xplanet-images)");
    jpeg_decompress_struct jpeg;
    jpeg_error_mgr errors;
    jpeg.err = jpeg_std_error(&errors);
    jpeg_create_decompress(&jpeg);
    jpeg_stdio_src(&jpeg, file.get());
    jpeg_read_header(&jpeg, TRUE);
    jpeg.out_color_space = JCS_RGB;
    jpeg_start_decompress(&jpeg);
    width = jpeg.output_width;
    height = jpeg.output_height;
    rgb.resize(width * height * kChannels);
    for (int y = 0; y < height; ++y) {
      uint8_t* row = &rgb[y * width * kChannels];
      jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_destroy_decompress(&jpeg);
  }

  void AppendColour(std::vector<uint8_t>& out, double latitude, double longitude) const {
    const double x = (longitude / 360 + 1.5) * width - 0.5;
    const double y = (0.5 - latitude / 180) * height - 0.5;
    const int left = static_cast<int>(x), top = static_cast<int>(y);
    for (int channel = 0; channel < kChannels; ++channel) {
      const auto across = [&](int row) {
        const auto at = [&](int column) -> double {
          return rgb[(row * width + column % width) * kChannels + channel];
        };
        return at(left) + (at(left + 1) - at(left)) * (x - left);
      };
      out.push_back(
          static_cast<uint8_t>(across(top) + (across(top + 1) - across(top)) * (y - top)));
    }
  }

 private:
  int width = 0, height = 0;
  std::vector<uint8_t> rgb;
};

tTileRecord Tile(const tGlobe& globe, tPoint southWest) {
  constexpr double kPixelMetres = double{kTileMetres} / kTilePixels;
  std::vector<uint8_t> rgb;
  for (int row = 0; row < kTilePixels; ++row) {
    const double latitude = LatitudeAt(southWest.y + (row + 0.5) * kPixelMetres);
    for (int column = 0; column < kTilePixels; ++column) {
      const double east = southWest.x + (column + 0.5) * kPixelMetres;
      globe.AppendColour(rgb, latitude, east / kMercatorPeriod * 360);
    }
  }
  return PictureTile(kTilePixels, kTilePixels, rgb, kCompression);
}

}  // namespace

void AddSatellitePicture(tMap& map) {
  const int definition = map.Define({.type = tType::Tile,
                                     .group = "Satellite Picture",
                                     .layer = kLayerSatellite,
                                     .smallest = kSmallestScale,
                                     .subLevels = 2,
                                     .showFlags = kGroupStartsHidden,
                                     .fields = kTileHead | kTileData});
  const tGlobe globe;
  const tPoint origin{-kMercatorMaxX, -kRows / 2 * kTileMetres};
  // A section for each column, since a wide one would be taken the short way round.
  for (int column = 0; column < kColumns; ++column) {
    const int west = origin.x + column * kTileMetres;
    tSection section{.box = {west, origin.y, west + kTileMetres, -origin.y},
                     .drawn = {kWidestScale, kSmallestScale},
                     .grid = {{west, origin.y}, {kTileMetres, kTileMetres}, 1, kRows}};
    for (int row = 0; row < kRows; ++row) {
      section.grid.blocks.emplace_back().records[definition].push_back(
          Tile(globe, {west, origin.y + row * kTileMetres}));
    }
    map.sections.push_back(std::move(section));
  }
}

}  // namespace mapmaker
