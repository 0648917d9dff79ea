#include "make_chart/writer/legacy_sections.h"

#include "make_map/shapes/plane.h"

namespace chartmaker {
namespace {

constexpr int kSquare = 256;
constexpr int kLongestStep = 127;  // and the farthest that a line may leave its square
constexpr size_t kFullBlock = 60000;
constexpr size_t kLongestText = 80;
enum tCode { kStartLine = 0x88, kEndBlock = 0x89, kLongStep = 0x98 };

tPoint SquareOf(tPoint p) { return {p.x / kSquare, p.y / kSquare}; }

int SignAndMagnitude(int value, int signBit) { return std::abs(value) | (value < 0 ? signBit : 0); }

/** The bodies of the blocks of each square. */
class tBlocks {
 public:
  tBytes& At(tPoint place) {
    std::vector<tBytes>& bodies = squares[SquareOf(place)];
    if (bodies.empty() || bodies.back().Size() > kFullBlock) bodies.emplace_back();
    return bodies.back();
  }

  tBytes Bytes(auto framed) const {
    tBytes all;
    for (const auto& [square, bodies] : squares) {
      for (const tBytes& body : bodies) {
        const tBytes block = framed(square, body);
        all.U16(block.Size() + 2).Append(block);
      }
    }
    return all;
  }

 private:
  std::map<tPoint, std::vector<tBytes>> squares;
};

tPath InShortSteps(const tPath& line) {
  tPath points{line.at(0)};
  for (const tPoint to : line) {
    const tPoint from = points.back();
    const int length = std::max(std::abs(to.x - from.x), std::abs(to.y - from.y));
    const int steps = (length + kLongestStep - 1) / kLongestStep;
    for (int i = 1; i <= steps; ++i)
      points.push_back(mapmaker::Between(from, to, double(i) / steps));
  }
  return points;
}

void AddStep(tBytes& body, int du, int dv) {
  if (std::abs(du) <= 7 && std::abs(dv) <= 7) {
    body.U8(SignAndMagnitude(du, 8) << 4 | SignAndMagnitude(dv, 8));
  } else {
    body.U8(kLongStep).U8(SignAndMagnitude(du, 0x80)).U8(SignAndMagnitude(dv, 0x80));
  }
}

/** Of seven bits, the last one marked. */
void AddText(tBytes& body, std::string_view utf8) {
  constexpr unsigned char kFirstAccented = 0xC0;
  constexpr std::string_view kPlain =
      "AAAAAAACEEEEIIIIDNOOOOOxOUUUUYPsaaaaaaaceeeeiiiidnooooo/ouuuuypy";
  std::string text = Latin1(utf8).substr(0, kLongestText);
  for (char& character : text) {
    const unsigned char code = character;
    if (code >= 0x80) character = code >= kFirstAccented ? kPlain[code - kFirstAccented] : '?';
  }
  text.at(text.size() - 1) |= 0x80;
  AddCharacters(body, text);
}

}  // namespace

tBytes LineSection(const tPaths& lines) {
  constexpr size_t kMostSteps = 1000;  // which a block that is not full has room for
  tBlocks blocks;
  for (const tPath& line : lines) {
    const tPath points = InShortSteps(line);
    for (size_t i = 0; i + 1 < points.size();) {
      const tPoint corner{points[i].x / kSquare * kSquare, points[i].y / kSquare * kSquare};
      const tBox reach =
          tBox{corner.x, corner.y, corner.x + kSquare - 1, corner.y + kSquare - 1}.Widened(
              kLongestStep);
      tBytes& body = blocks.At(points[i]).U8(kStartLine).U16(points[i].x).U16(points[i].y);
      const size_t last = std::min(i + kMostSteps, points.size() - 1);
      for (; i < last && reach.Contains(points[i + 1]); ++i) {
        AddStep(body, points[i + 1].x - points[i].x, points[i + 1].y - points[i].y);
      }
    }
  }
  return blocks.Bytes([](tPoint, tBytes body) { return body.U8(kEndBlock); }).U16(0);
}

tBytes SeedSection(const tPath& seeds) {
  tBytes section;
  section.U16(2 * seeds.size());
  for (const tPoint seed : seeds) section.U16(seed.y).U16(seed.x);
  return section;
}

tBytes LabelBlocks(const std::vector<tLegacyLabel>& labels) {
  constexpr int kWithoutDot = 0x80;
  tBlocks blocks;
  for (const tLegacyLabel& label : labels) {
    tBytes& body = blocks.At(label.place).U8(kWithoutDot).U8(label.levels);
    body.U8(label.place.x % kSquare).U8(label.place.y % kSquare).U8(label.isLarge);
    body.U8(SignAndMagnitude(label.offset.y / 4, 8) << 4 | SignAndMagnitude(label.offset.x / 4, 8));
    AddText(body, label.text);
  }
  return blocks.Bytes([](tPoint square, const tBytes& body) {
    return tBytes().U8(square.x).U8(square.y).Append(body);
  });
}

}  // namespace chartmaker
