#include "radar/picture/echo_picture.h"

#include <cmath>

#include "core/geo/rounding.h"

namespace {

constexpr int kRadius = tEchoPicture::kRadius;
/** Degrees. Spokes further apart have nothing to do with each other: a log has begun again. */
constexpr int kWidestWedge = 10;

/** A pixel, from the boat. */
struct tCell {
  std::int16_t x, y, distance;
};

/** The pixels nearest to a whole degree, worked out when the sweep first comes there. Every pixel of
 *  the circle lies in exactly one wedge, so a turn leaves no gaps. Under the radar's mutex. */
const std::vector<tCell>& Wedge(int degree) {
  static std::array<std::vector<tCell>, 360> wedges;
  std::vector<tCell>& wedge = wedges[degree];
  if (!wedge.empty()) return wedge;

  constexpr int kHalfWidth = 4;  // a wedge is narrower, even at the rim
  const double across = std::cos(degree * kRadiansPerDegree);
  const double down = std::sin(degree * kRadiansPerDegree);
  const bool isFlat = std::abs(across) > std::abs(down);
  for (int along = 0; along < kRadius; ++along) {
    const double r = along / std::max(std::abs(across), std::abs(down));
    for (int aside = -kHalfWidth; aside <= kHalfWidth; ++aside) {
      const auto x = RoundToInt16(r * across + (isFlat ? 0 : aside));
      const auto y = RoundToInt16(RoundToInt32(r * down) + (isFlat ? aside : 0));
      const auto distance = RoundToInt16(std::hypot(x, y));
      const int nearest = FoldedDegrees(RoundToInt32(std::atan2(y, x) * kDegreesPerRadian));
      if (nearest == degree && distance < kRadius - 1) wedge.push_back({x, y, distance});
    }
  }
  return wedge;
}

constexpr std::uint8_t StrengthOf(std::uint8_t sample) { return sample >> 6; }

/** Of several samples on one pixel the strongest counts, so that no small target is lost. */
std::uint8_t SampleAt(std::span<const std::uint8_t> samples, int distance, double perPixel) {
  constexpr double kRounding = 1e-3;  // a scale has seven digits
  const auto startOf = [&](int pixel) {
    const double sample = pixel * perPixel + kRounding;
    return static_cast<std::size_t>(std::min(sample, static_cast<double>(samples.size())));
  };
  const std::size_t first = startOf(distance), end = std::max(startOf(distance + 1), first + 1);
  return first < samples.size() ? std::ranges::max(samples.subspan(first, end - first)) : 0;
}

}  // namespace

bool tEchoPicture::MakeRoom() {
  if (echoes) return true;
  echoes = tBitmap({kSide, kSide});
  if (echoes) std::fill_n(echoes.Row(0), kSide * kSide, 0);
  return static_cast<bool>(echoes);
}

void tEchoPicture::Clear() {
  echoes = {};
  lastDegree.reset();
}

void tEchoPicture::PaintSpoke(const tRadarSpoke& spoke, const tRadarRange& range) {
  if (spoke.samples.empty() || !MakeRoom()) return;
  const double perPixel = range.nauticalMiles / kRadius / spoke.nauticalMilesPerSample;
  std::array<std::uint8_t, kRadius> line;
  for (int r = 0; r < kRadius; ++r) line[r] = StrengthOf(SampleAt(spoke.samples, r, perPixel));

  const int degree = FoldedDegrees(RoundToInt64(spoke.angle * kDegreesPerRadian));
  const int turned = FoldedDegrees(degree - lastDegree.value_or(degree));
  const int wedges = turned > kWidestWedge ? 1 : std::max(turned, 1);
  lastDegree = degree;

  const int boatX = kRadius * range.offsetX / 100, boatY = kRadius * range.offsetY / 100;
  for (int back = 0; back < wedges; ++back) {
    for (const tCell& cell : Wedge(FoldedDegrees(degree - back))) {
      const int x = boatX + cell.x, y = boatY + cell.y;
      if (x * x + y * y >= kRadius * kRadius) continue;
      echoes.Row(kRadius + y)[kRadius + x] = line[cell.distance];
    }
  }
}

void tEchoPicture::PaintImage(std::span<const std::uint8_t> samples) {
  if (!MakeRoom()) return;
  // A scanner without a module sends the corners, too.
  for (int y = 1; y < kSide; ++y) {
    const auto half = static_cast<int>(std::sqrt(y * (kSide - y)));
    std::uint8_t* row = echoes.Row(y);
    for (int x = kRadius - half; x < kRadius + half; ++x) {
      row[x] = StrengthOf(samples[y * kSide + x]);
    }
  }
}
