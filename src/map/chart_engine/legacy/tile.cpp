#include "map/chart_engine/legacy/tile.h"

namespace chart {
namespace {

constexpr int kSquare = 256;
constexpr uint8_t kNewLine = 0x88, kEndOfBlock = 0x89, kLongStep = 0x98;

/** Sign and magnitude, in so many bits. */
int Signed(int stored, int bits) {
  const int sign = 1 << (bits - 1), size = stored % sign;
  return stored & sign ? -size : size;
}

tBox SquareAt(tPoint units, int more) {
  const tPoint corner{units.x / kSquare * kSquare, units.y / kSquare * kSquare};
  return {corner - tPoint{more, more}, corner + tPoint{kSquare + more, kSquare + more}};
}

std::string ReadLabelText(tCursor& in, uint32_t blockEnd) {
  constexpr size_t kLongest = 80;
  std::string text;
  while (in && in.Position() < blockEnd) {
    const uint8_t letter = in.U8();
    text += static_cast<char>(letter & 0x7F);
    if (letter & 0x80) return text.size() <= kLongest ? text : "";
  }
  return "";
}

}  // namespace

std::optional<tCursor> tTile::Find(uint8_t section) {
  constexpr uint8_t kEnd = 255;
  tCursor in(bytes, lens.View().Map().content + 4);
  for (int entry = 0; entry < kEnd; ++entry) {
    const uint32_t position = in.U24();
    const uint8_t id = in.U8();
    if (id == section || !in) return in.Seek(position);
    if (id == kEnd) break;
  }
  return {};
}

bool tTile::ForEachBlock(tCursor in, auto read) {
  for (;;) {
    const uint32_t start = in.Position();
    const uint16_t length = in.U16();
    if (length == 0) return static_cast<bool>(in);
    if (length < 2 || !pace.GoOn(length)) return false;
    read(in, start + length);
    in.Seek(start + length);
  }
}

bool tTile::ForEachLine(uint8_t section,
                        const std::function<void(std::span<const tPoint>)>& visit) {
  constexpr int kOverhang = 128;
  auto start = Find(section);
  if (!start) return true;
  const tBox visible = lens.VisibleUnits(1);
  std::vector<tPoint> line;
  return ForEachBlock(start->Skip(section == kCoast ? 0 : 2), [&](tCursor& in, uint32_t end) {
    if (in.U8() != kNewLine) return in.Fail();
    tPoint at = in.ShortPoint();
    if (!visible.Meets(SquareAt(at, kOverhang))) return;
    line.assign(1, lens.FromUnits(at));
    for (uint8_t code; (code = in.U8()) != kEndOfBlock;) {
      if (!in || in.Position() > end) return in.Fail();
      if (code == kNewLine) {
        visit(line);
        line.clear();
        at = in.ShortPoint();
      } else {
        at = at + (code == kLongStep ? tPoint{Signed(in.U8(), 8), Signed(in.U8(), 8)}
                                     : tPoint{Signed(code >> 4, 4), Signed(code & 15, 4)});
        at = {static_cast<uint16_t>(at.x), static_cast<uint16_t>(at.y)};
      }
      const tPoint pixel = lens.FromUnits(at);
      if (line.empty() || pixel != line.back()) line.push_back(pixel);
    }
    visit(line);
  });
}

std::vector<tPoint> tTile::Seeds() {
  std::vector<tPoint> seeds;
  auto in = Find(kSeeds);
  if (!in) return seeds;
  const tBox visible = lens.VisibleUnits(0);
  for (int left = in->U16() / 2; left > 0; --left) {
    const auto [v, u] = in->ShortPoint();
    if (*in && visible.Contains({u, v})) seeds.push_back(lens.FromUnits({u, v}));
  }
  return seeds;
}

std::vector<tTileLabel> tTile::Labels(uint8_t section) {
  constexpr int kOffsetStep = 4;
  std::vector<tTileLabel> labels;
  const auto start = Find(section);
  if (!start) return labels;
  const tBox visible = lens.VisibleUnits(0);
  ForEachBlock(*start, [&](tCursor& in, uint32_t end) {
    const tPoint corner{in.U8() * kSquare, in.U8() * kSquare};
    if (!visible.Meets(SquareAt(corner, 0))) return;
    while (in && in.Position() < end) {
      const uint8_t marks = in.U8(), levels = in.U8();
      const tPoint at = corner + tPoint{in.U8(), in.U8()};
      const uint8_t face = in.U8(), offset = in.U8();
      std::string text = ReadLabelText(in, end);
      if (text.empty() || !(levels >> lens.View().Level() & 1)) continue;
      labels.push_back(
          {std::move(text), lens.FromUnits(at),
           lens.Turn({Signed(offset & 15, 4) * kOffsetStep, Signed(offset >> 4, 4) * kOffsetStep}),
           !(marks & 0x80), (face & 3) != 0});
    }
  });
  return labels;
}

}  // namespace chart
