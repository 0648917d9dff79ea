#include "make_chart/writer/bytes.h"

#include <bit>
#include <cmath>

#include "core/text/plain_letters.h"
#include "map/chart_engine/geo/mercator.h"

namespace chartmaker {

std::string Latin1(std::string_view utf8) {
  std::string text;
  while (!utf8.empty()) {
    const char32_t character = TakeCodePoint(utf8);
    if (character <= 0xFF) {
      text += static_cast<char>(character);
    } else {
      text += PlainLetters(character);
    }
  }
  return text;
}

tBytes& AddCharacters(tBytes& bytes, std::string_view characters) {
  for (const unsigned char character : characters) bytes.U8(character);
  return bytes;
}

tBytes& AddFloat(tBytes& bytes, double value) {
  return bytes.U32(std::isnan(value) ? ~0u : std::bit_cast<uint32_t>(static_cast<float>(value)));
}

tBytes& AddPlace(tBytes& bytes, mapmaker::tPoint place, int32_t bias) {
  return bytes.Point({chart::FoldX(place.x) + bias, place.y + bias});
}

tBytes& AddBounds(tBytes& bytes, const mapmaker::tBox& box, int32_t bias) {
  return AddPlace(AddPlace(bytes, {box.x0, box.y0}, bias), {box.x1, box.y1}, bias);
}

int64_t TenthsOf(double metres) { return static_cast<int64_t>(std::floor(metres * 10 + 1e-6)); }

std::string MetresText(double metres) {
  const int64_t tenths = std::abs(TenthsOf(metres));
  return (TenthsOf(metres) < 0 ? "-" : "") + std::to_string(tenths / 10) + "." +
         std::to_string(tenths % 10);
}

}  // namespace chartmaker
