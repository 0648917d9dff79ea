// make_sonar_chart FILE: a few minutes of trolling along the north shore of the practice island, as
// the unit's own recorder would have logged them. The same bytes every time.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <fstream>
#include <vector>

#include "core/geo/lat_lon.h"
#include "sonar/logs/sonar_log_format.h"

namespace {

constexpr int kPings = 3600;
constexpr int kPingMs = 70;
constexpr int kRecordSize = 2450;
/** Enough for the chart that ends at 100 ft. */
constexpr tDepthSpan kRange{0, 110.7011F};
constexpr double kFeetPerSample = kRange.lower / kPingSamples;

constexpr tLatLon kStart = tLatLon::Degrees(41.40, -71.333);
constexpr double kKnots = 3.4;

// ---- chance

/** 0 to 1, and always the same for the same place. */
double Chance(int a, int b) {
  std::uint32_t bits = static_cast<std::uint32_t>(a) * 0x9E3779B1U + static_cast<std::uint32_t>(b);
  for (const std::uint32_t factor : {0x85EBCA6BU, 0xC2B2AE35U, 0x27D4EB2FU}) {
    bits = (bits ^ bits >> 15) * factor;
  }
  return (bits >> 8) / double{1 << 24};
}

double Eased(double from, double to, double part) {
  return from + (to - from) * part * part * (3 - 2 * part);
}

/** The same, running smoothly from each whole place to the next. */
double Grain(double x, double y) {
  const int column = static_cast<int>(std::floor(x)), row = static_cast<int>(std::floor(y));
  const auto across = [&](int at) {
    return Eased(Chance(column, at), Chance(column + 1, at), x - column);
  };
  return Eased(across(row), across(row + 1), y - row);
}

double Bell(double x) { return std::exp(-x * x); }

// ---- the water

/** Between 24 and 57 ft an automatic chart keeps its range of 60. */
struct tGround {
  int ping;
  double feet;
  double hardness;  // 0 mud, 1 rock
  double weedFeet = 0;
};
constexpr tGround kGround[] = {
    {0, 36, 0.6},       {160, 38, 0.5},       {330, 45, 0.3},      {430, 44, 0.8},
    {560, 31, 1},       {640, 28, 0.7, 3},    {760, 29, 0.5, 3.5}, {850, 33, 0.8},
    {960, 49, 0.9},     {1150, 53, 0.1},      {1400, 51, 0.1},     {1500, 46, 0.9},
    {1570, 40, 1},      {1650, 47, 0.8},      {1850, 44, 0.4},     {2100, 33, 0.5},
    {2250, 27, 0.4, 4}, {2450, 28, 0.3, 4.5}, {2600, 35, 0.7},     {2700, 34, 1},
    {2800, 48, 0.9},    {3050, 52, 0.2},      {3300, 43, 0.6},     {kPings, 39, 0.7},
};

tGround GroundAt(int ping) {
  const tGround* to = std::ranges::upper_bound(kGround, ping, {}, &tGround::ping);
  const tGround* from = to - 1;
  const double part = static_cast<double>(ping - from->ping) / (to->ping - from->ping);
  const double hardness = Eased(from->hardness, to->hardness, part);
  const double rocks = 2.2 * Grain(ping / 23.0, -1) + 0.7 * Grain(ping / 6.0, -2) - 1.5;
  return {ping,
          Eased(from->feet, to->feet, part) + hardness * hardness * rocks +
              0.6 * Grain(ping / 40.0, -3),
          hardness, Eased(from->weedFeet, to->weedFeet, part)};
}

struct tFish {
  double ping;  // at which it is under the boat
  double feet;
  double size;  // 0 to 1
};

/** Small fish that keep together. */
struct tShoal {
  int ping;
  double feet, pings, height;
};
constexpr tShoal kShoals[] = {{300, 21, 42, 4},  {1080, 27, 60, 5.5}, {1560, 30, 30, 3},
                              {2010, 16, 36, 3}, {2900, 33, 55, 5},   {3420, 19, 34, 3.5}};

/** Some anywhere, and large ones under each shoal. */
std::vector<tFish> PlaceFish() {
  std::vector<tFish> all;
  for (int i = 0; i < kPings / 55; ++i) {
    const int ping = static_cast<int>((i + Chance(i, -10)) * 55);
    const double feet = 9 + (GroundAt(ping).feet - 15) * std::sqrt(Chance(i, -11));
    all.push_back({static_cast<double>(ping), feet, 0.15 + 0.7 * std::pow(Chance(i, -12), 2)});
  }
  for (const tShoal& shoal : kShoals) {
    for (int i = 0; i < 2; ++i) {
      all.push_back({shoal.ping + shoal.pings * (1.4 * i - 0.8),
                     shoal.feet + shoal.height + 2 + 2 * i, 0.8 + 0.2 * Chance(shoal.ping, i)});
    }
  }
  return all;
}

// ---- echoes

using tColumn = std::array<double, kPingSamples>;

/** Lays an echo over those that are there, between two depths. */
void Hear(tColumn& column, double top, double bottom, const auto& strengthAt) {
  const int end = std::min(static_cast<int>(bottom / kFeetPerSample), kPingSamples);
  for (int i = std::max(static_cast<int>(std::ceil(top / kFeetPerSample)), 0); i < end; ++i) {
    column[i] = std::max(column[i], strengthAt(i * kFeetPerSample));
  }
}

void HearSurface(tColumn& column, int ping) {
  const double waves = 1.3 + 0.9 * Grain(ping / 5.0, -4) + 0.9 * Grain(ping / 70.0, -5);
  Hear(column, 0, 2 * waves, [&](double feet) {
    return 150 * Bell(feet / waves * 1.3) * (0.55 + 0.6 * Grain(ping / 1.5, feet * 5)) - 6;
  });
}

/** Hard ground gives a short, strong echo and a second one by way of the surface. */
void HearGround(tColumn& column, const tGround& ground) {
  const double strength = 120 + 110 * ground.hardness;
  const auto texture = [&](double feet) {
    return 0.78 + 0.44 * Grain(ground.ping / 1.7, feet * 2.5);
  };
  Hear(column, ground.feet, kRange.lower, [&](double feet) {
    const double in = feet - ground.feet;
    const double body =
        strength * std::exp(-in / 1.9) + 46 * std::exp(-in / (15 - 5 * ground.hardness));
    return std::min(in / 0.18, 1.0) * body * Eased(1, texture(feet), std::min(in, 1.0)) - 4;
  });
  Hear(column, 2 * ground.feet, kRange.lower, [&](double feet) {
    const double in = feet - 2 * ground.feet;
    return std::min(in / 0.6, 1.0) * 60 * ground.hardness * std::exp(-in / 3) * texture(feet) - 4;
  });
  const double weed =
      ground.weedFeet * Grain(ground.ping / 2.2, -6) * (0.4 + Grain(ground.ping / 17.0, -7));
  Hear(column, ground.feet - weed, ground.feet + 0.2, [&](double feet) {
    return 14 + 40 * Grain(ground.ping, feet * 3) * (1 - (ground.feet - feet) / (weed + 0.5));
  });
}

/** A fish is heard before and after the boat is over it, from further away: an arch. */
void HearFish(tColumn& column, int ping, const tFish& fish) {
  const double aside = (ping - fish.ping) / (10 + 0.42 * fish.feet + 9 * fish.size);
  if (std::abs(aside) > 1.5) return;
  const double loudness = Bell(aside * 1.25);
  const double top = fish.feet + aside * aside * (1 + fish.feet / 28);
  const double height = (0.55 + 0.95 * fish.size) * (0.45 + 0.55 * loudness);
  Hear(column, top, top + height, [&](double feet) {
    const double body = std::sin(kPi * std::pow((feet - top) / height, 0.75));
    return (38 + 85 * fish.size) * loudness * body * (0.9 + 0.2 * Grain(ping / 2.0, fish.feet)) - 5;
  });
}

void HearShoal(tColumn& column, int ping, const tShoal& shoal) {
  const double aside = (ping - shoal.ping) / shoal.pings;
  if (std::abs(aside) > 2) return;
  const double middle = shoal.feet + shoal.height * (Grain(ping / 45.0, -8) - 0.5);
  Hear(column, middle - 2 * shoal.height, middle + 2 * shoal.height, [&](double feet) {
    const double density = Bell(aside) * Bell((feet - middle) / shoal.height) *
                           (0.6 + 0.8 * Grain(ping / 14.0, feet / 2));
    return 85 * density * (0.35 + 0.65 * Grain(ping / 2.0, feet * 2.6)) - 17;
  });
}

/** Specks, most of them where warm water lies on cold. */
void HearPlankton(tColumn& column, int ping, const tGround& ground) {
  const double layer = 23 + 2 * Grain(ping / 260.0, -9);
  const double plenty = std::clamp((ground.feet - 40) / 10, 0.0, 1.0);
  Hear(column, 0, ground.feet, [&](double feet) {
    const double share = 0.0005 + 0.10 * plenty * Bell((feet - layer) / 0.9);
    return Chance(ping, static_cast<int>(feet * 7)) < share ? 9.0 : 0.0;
  });
}

tEchoes Echoes(const tGround& ground, const std::vector<tFish>& fish) {
  tColumn column{};
  HearSurface(column, ground.ping);
  HearPlankton(column, ground.ping, ground);
  for (const tFish& one : fish) HearFish(column, ground.ping, one);
  for (const tShoal& shoal : kShoals) HearShoal(column, ground.ping, shoal);
  HearGround(column, ground);
  tEchoes echoes;
  std::ranges::transform(column, echoes.begin(), [](double echo) {
    return static_cast<std::uint8_t>(std::min(echo, 255.0));
  });
  return echoes;
}

// ---- the boat

/** Once a second it tells where it is, as a receiver does. */
void Sail(int ping, tLatLon& position, tSonarPingHeader& header) {
  if (ping > 0 && ping * kPingMs / 1000 == (ping - 1) * kPingMs / 1000) return;
  const double course = (88 + 14 * std::sin(ping / 420.0)) * kRadiansPerDegree;
  const double knots = kKnots + 0.4 * (Grain(ping / 150.0, -20) - 0.5);
  position.Offset(knots / 3600, course);
  header.position = tMercatorPoint(position);
  header.motion = {static_cast<float>(knots), static_cast<float>(course), {0, true}};
  header.waterKnots = knots - 0.3;
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) return std::puts("make_sonar_chart FILE"), 2;
  std::ofstream file(argv[1], std::ios::binary);
  const auto write = [&](const tByteArray& bytes) {
    file.write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
  };

  const tSonarLogHeader log = tSonarLogHeader::For(kRecordSize);
  write(log.Encode());
  const std::vector<tFish> fish = PlaceFish();
  tLatLon position = kStart;
  for (int ping = 0; ping < kPings; ++ping) {
    const tGround ground = GroundAt(ping);
    tSonarPingHeader header{
        .span = kRange, .depth = {static_cast<float>(ground.feet), true}, .ms = ping * kPingMs};
    header.celsius[0] = 18.6 - ground.feet / 45 + 0.4 * Grain(ping / 300.0, -21);
    Sail(ping, position, header);
    write(EncodePing(log, header, Echoes(ground, fish)));
  }
  return file.flush() ? 0 : 1;
}
