// links: map_maker
#include "make_map/town/osm_bounds.h"

#include <sstream>

#include "fuzz/fuzz.h"
#include "make_map/shapes/plane.h"

namespace {

using namespace std::string_literals;
using mapmaker::tBox;

tBox BoundsOf(const std::string& file) {
  std::istringstream in(file);
  return mapmaker::OsmBounds(in);
}

const std::string kXml =
    "<?xml version='1.0'?>\n<osm>\n"
    "<bounds minlat='-2' minlon='-3' maxlat='1' maxlon='4'/><node id='1'/></osm>";
/** The sides in billionths of a degree, zigzag: west -3, east 4, north 1, south -2. */
const std::string kSides =
    "\x08\xFF\xF7\x82\xAD\x16"
    "\x10\x80\xA0\xD9\xE6\x1D"
    "\x18\x80\xA8\xD6\xB9\x07"
    "\x20\xFF\xCF\xAC\xF3\x0E"s;
const std::string kPbf = "\0\0\0\x0D\x0A\x09OSMHeader\x18\x1C\x0A\x1A\x0A\x18"s + kSides;

TEST(OsmBounds, AreReadOfBothKindsOfFile) {
  const tBox box = mapmaker::BoxOf({mapmaker::Projected(-2, -3), mapmaker::Projected(1, 4)});
  for (const std::string& file : {kXml, kPbf}) EXPECT_EQ(BoundsOf(file).Ring(), box.Ring());
  EXPECT_TRUE(BoundsOf("<osm><node id='1'/></osm>").IsEmpty());
}

bool FuzzOsmBounds(std::span<const std::uint8_t> bytes) {
  const tBox box = BoundsOf({bytes.begin(), bytes.end()});
  return box.IsEmpty() || (box.Width() >= 0 && box.Height() >= 0);
}

}  // namespace

FUZZ(FuzzOsmBounds, {kXml, kPbf})
