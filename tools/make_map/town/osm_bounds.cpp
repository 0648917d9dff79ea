#include "make_map/town/osm_bounds.h"

#include <zlib.h>

#include <cmath>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

#include "make_map/shapes/plane.h"

namespace mapmaker {
namespace {

struct tBounds {
  double south = NAN, west = NAN, north = NAN, east = NAN;

  tBox OnMap() const {
    const bool isSound = -90 <= south && south < north && north <= 90 &&  // false for NAN
                         -180 <= west && west < east && east <= 180;
    return isSound ? BoxOf({Projected(south, west), Projected(north, east)}) : tBox{};
  }
};

/** Reads the fields of a protocol buffer one after the other, and ends where it is damaged. */
class tFields {
 public:
  explicit tFields(std::string_view message) : rest(message) {}

  bool Next() {
    constexpr int kNumber = 0, kBytes = 2;
    const std::optional<uint64_t> key = rest.empty() ? std::nullopt : TakeNumber();
    const std::optional<uint64_t> value = key ? TakeNumber() : std::nullopt;
    if (!value) return false;
    field = *key >> 3;
    number = *value;
    if ((*key & 7) == kNumber) return true;
    if ((*key & 7) != kBytes || number > rest.size()) return false;
    bytes = rest.substr(0, number);
    rest.remove_prefix(number);
    return true;
  }
  /** Of a number that may be negative. */
  double Signed() const { return number % 2 ? -1.0 - double(number / 2) : double(number / 2); }

  uint64_t field = 0, number = 0;
  std::string_view bytes;

 private:
  std::optional<uint64_t> TakeNumber() {
    uint64_t value = 0;
    for (int shift = 0; shift < 64 && !rest.empty(); shift += 7) {
      const auto byte = static_cast<unsigned char>(rest.front());
      rest.remove_prefix(1);
      value |= uint64_t(byte & 0x7F) << shift;
      if (byte < 0x80) return value;
    }
    return std::nullopt;
  }

  std::string_view rest;
};

std::string Read(std::istream& file, uint64_t size) {
  constexpr uint64_t kLargest = 1 << 20;  // for what stands before the map's data
  std::string bytes(std::min(size, kLargest), '\0');
  file.read(bytes.data(), std::ssize(bytes));
  bytes.resize(file.gcount());
  return bytes;
}

std::string Unpacked(std::string_view blob) {
  enum { kPlain = 1, kSize = 2, kPacked = 3 };
  std::string plain;
  std::string_view packed;
  for (tFields in(blob); in.Next();) {
    if (in.field == kPlain) plain = in.bytes;
    if (in.field == kSize) plain.resize(std::min<uint64_t>(in.number, 1 << 20));
    if (in.field == kPacked) packed = in.bytes;
  }
  if (packed.empty()) return plain;
  uLongf size = plain.size();
  const int result = uncompress(reinterpret_cast<Bytef*>(plain.data()), &size,
                                reinterpret_cast<const Bytef*>(packed.data()), packed.size());
  return result == Z_OK ? plain.substr(0, size) : "";
}

tBox BoundsOfPbf(std::istream& file) {
  constexpr int kBlobSize = 3, kBox = 1;
  constexpr double kForADegree = 1e9;
  uint64_t headSize = 0, blobSize = 0;
  for (const char byte : Read(file, 4)) headSize = headSize << 8 | static_cast<uint8_t>(byte);
  const std::string head = Read(file, headSize);
  for (tFields in(head); in.Next();) {
    if (in.field == kBlobSize) blobSize = in.number;
  }
  const std::string header = Unpacked(Read(file, blobSize));
  tBounds bounds;
  for (tFields in(header); in.Next();) {
    if (in.field != kBox) continue;
    double* const sides[] = {&bounds.west, &bounds.east, &bounds.north, &bounds.south};
    for (tFields side(in.bytes); side.Next();) {
      if (side.field - 1 < std::size(sides)) *sides[side.field - 1] = side.Signed() / kForADegree;
    }
  }
  return bounds.OnMap();
}

double Attribute(const std::string& element, const std::string& name) {
  const size_t at = element.find(' ' + name + '=');
  const size_t value = at + name.size() + 3;  // behind the quotation mark
  return at == element.npos || value >= element.size() ? NAN : std::atof(&element[value]);
}

/** Nobody knows what lies between pieces that do not touch. */
tBox AllOf(std::vector<tBox> pieces) {
  tBox all;
  const auto touches = [&](const tBox& piece) {
    const tBox shared = all.SharedWith(piece);
    return all.IsEmpty() || (shared.x0 <= shared.x1 && shared.y0 <= shared.y1);
  };
  for (auto next = pieces.begin(); (next = std::ranges::find_if(pieces, touches)) != pieces.end();
       pieces.erase(next)) {
    all.Add(next->Ring());
  }
  if (pieces.empty()) return all;
  throw std::runtime_error("these places lie apart: take one extract for each");
}

/** An editor's file tells them for each piece that was fetched. */
tBox BoundsOfXml(std::istream& file) {
  std::vector<tBox> pieces;
  for (std::string element; std::getline(file, element, '>');) {
    const auto begins = [&](const char* tag) { return element.find(tag) != element.npos; };
    if (begins("<node") || begins("<way") || begins("<relation")) break;  // some have their own
    if (!begins("<bounds")) continue;
    const tBounds bounds{Attribute(element, "minlat"), Attribute(element, "minlon"),
                         Attribute(element, "maxlat"), Attribute(element, "maxlon")};
    if (const tBox box = bounds.OnMap(); !box.IsEmpty()) pieces.push_back(box);
  }
  return AllOf(std::move(pieces));
}

}  // namespace

tBox OsmBounds(std::istream& file) {
  const bool isPbf = file.peek() == 0;  // the first byte of a size
  return isPbf ? BoundsOfPbf(file) : BoundsOfXml(file);
}

}  // namespace mapmaker
