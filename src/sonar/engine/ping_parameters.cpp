#include "sonar/engine/ping_parameters.h"

#include <algorithm>

#include "core/geo/rounding.h"
#include "kernel/host/hardware.h"

namespace {

constexpr int kPingSpeeds = 5;

struct tRangeRow {
  int depth;  // is for bottoms down to here
  int reach;
  int sampleInterval;
  int periodMs[kPingSpeeds];  // the fastest first
  int outputPercent;
};

// clang-format off
constexpr tRangeRow kRanges[] = {
    {   15,    15,   12, {  33,   50,  100,  120,   150},  50},
    {   20,    20,   12, {  35,   50,  100,  120,   150},  50},
    {   30,    30,   12, {  35,   60,  100,  120,   150},  65},
    {   40,    40,   12, {  40,   70,  100,  120,   150},  75},
    {   70,    70,   12, {  45,   70,  100,  120,   150},  80},
    {   90,    90,   12, {  55,   70,  100,  120,   150},  85},
    {  100,   113,   18, {  75,  100,  150,  175,   200},  90},
    {  150,   170,   20, { 100,  150,  220,  300,   440},  95},
    {  200,   225,   24, { 150,  220,  300,  440,   575}, 100},
    {  300,   338,   36, { 220,  300,  440,  575,   775}, 100},
    {  500,   563,   62, { 400,  440,  575,  775,   900}, 100},
    {  800,   900,  100, { 650,  700,  775,  900,  1200}, 100},
    { 1000,  1125,  125, { 800,  850,  900, 1200,  1500}, 100},
    { 1500,  1688,  188, {1100, 1150, 1200, 1500,  2000}, 100},
    { 2000,  2250,  250, {1400, 1450, 1500, 2000,  6000}, 100},
    { 3000,  3375,  375, {1900, 1950, 2000, 6000,  7000}, 100},
    { 8000,  9000, 1000, {5500, 5700, 6000, 7000,  9000}, 100},
    {10000, 10000, 1250, {6500, 6700, 7000, 9000, 10000}, 100},
};

constexpr int kDepthClassLimits[] = {10, 15, 20, 60, 150, 500, 1000, 5000};

struct tPulse {
  int length;
  int secondWord;
  int persistence;
};

/** By frequency, depth class and pulse column. */
constexpr tPulse kPulses[2][std::size(kDepthClassLimits) + 1][kLongestPulseColumn + 1] = {
  {{{ 100,  50, 0}, { 100,  50, 1}, { 100,   50, 2}, { 100,   50, 3}, { 100,   50, 3}, { 100,   50, 3}},
   {{ 100,  50, 0}, { 100,  50, 1}, { 100,   50, 2}, { 100,   50, 3}, { 200,  100, 3}, { 200,  100, 3}},
   {{ 100,  50, 0}, { 100,  50, 1}, { 200,  100, 1}, { 200,  100, 2}, { 400,  300, 2}, { 400,  300, 3}},
   {{ 200, 100, 0}, { 200, 100, 1}, { 400,  300, 1}, { 400,  300, 2}, { 800,  600, 2}, { 800,  600, 3}},
   {{ 400, 300, 0}, { 400, 300, 1}, { 400,  300, 2}, { 800,  600, 2}, { 800,  600, 2}, { 800,  600, 2}},
   {{ 800, 400, 0}, { 800, 400, 0}, { 800,  400, 0}, {1400,  700, 0}, {1400,  700, 0}, {1400,  700, 0}},
   {{1000, 500, 0}, {1200, 600, 0}, {1400,  700, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}},
   {{1400, 700, 0}, {1400, 700, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}},
   {{1400, 700, 0}, {1400, 700, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}}},

  {{{  25,  15, 0}, {  25,  15, 1}, {  25,   15, 2}, {  50,   25, 2}, {  50,   25, 3}, {  50,   25, 3}},
   {{  50,  25, 0}, {  50,  25, 1}, {  50,   25, 2}, { 100,   50, 2}, { 100,   50, 3}, { 100,   50, 3}},
   {{ 100,  50, 0}, { 100,  50, 1}, { 100,   50, 2}, { 200,  100, 2}, { 200,  100, 3}, { 200,  100, 3}},
   {{ 100,  50, 0}, { 100,  50, 1}, { 200,  100, 1}, { 200,  100, 2}, { 400,  300, 2}, { 400,  300, 3}},
   {{ 200, 100, 0}, { 200, 100, 1}, { 400,  300, 1}, { 400,  300, 2}, { 800,  600, 2}, { 800,  600, 2}},
   {{ 400, 200, 0}, { 700, 350, 0}, { 900,  450, 0}, {1000,  500, 0}, {1400,  700, 0}, {1600,  800, 0}},
   {{1000, 500, 0}, {1400, 700, 0}, {1400,  700, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}},
   {{1400, 700, 0}, {1400, 700, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}},
   {{1400, 700, 0}, {1400, 700, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}, {2500, 1250, 0}}},
};
// clang-format on

/** The deepest when none is enough. */
const tRangeRow& FirstRow(const auto& isEnough) {
  return *std::find_if(std::begin(kRanges), std::end(kRanges) - 1, isEnough);
}

int DepthClass(int feet) {
  return static_cast<int>(std::ranges::lower_bound(kDepthClassLimits, feet) - kDepthClassLimits);
}

int PeriodMs(const tSonarSettings& settings, const tPingCircumstances& now, const tRangeRow& row,
             int speed) {
  int period = row.periodMs[speed];
  // The low frequency rings on for longer, unless the other one pings in between.
  if (now.frequency == k50kHz && !now.alternates && row.reach < 1000) period *= 2;
  if (now.isPlayed) period = 20 * speed + 30;
  if (!settings.log.on) return period;
  const int cardMs = settings.log.blockSize * 1000 / settings.log.limit * (now.alternates ? 2 : 1);
  return std::max(period, cardMs / settings.range.PingsPerColumn());
}

int OutputLevel(const tSonarSettings& settings, int periodMs, int speed) {
  const auto [usual, detected, highest] = kDefaultLcdLevels;
  if (!settings.transducer.highPower) return settings.isTransducerDetected ? detected : usual;
  const tRangeRow& row = FirstRow([&](auto& row) { return row.periodMs[speed] >= periodMs; });
  return detected + (highest - detected) * row.outputPercent / 100;
}

}  // namespace

tPingParameters ComputePingParameters(const tSonarSettings& settings,
                                      const tPingCircumstances& now) {
  const tSonarRange& range = settings.range;
  const int speed =
      std::max(kPingSpeeds - 1 - RoundToInt32((range.pingSpeed + 1) * 2), now.mayHurry ? 0 : 1);
  const bool looksForBottom = settings.features.automaticChart && !settings.test.noAutomaticRange;
  const auto hasBottom = [&](const tRangeRow& row) { return row.depth >= now.expectedDepth; };
  const tRangeRow& row = FirstRow([&](const tRangeRow& row) {
    return row.reach >= range.lowerLimit && (!looksForBottom || hasBottom(row));
  });

  tPingParameters ping;
  ping.periodMs = PeriodMs(settings, now, row, speed);
  ping.sampleInterval = row.sampleInterval;
  const int reach = FirstRow(hasBottom).reach;
  const bool mayGoBeyond = range.autoRange && !settings.test.noAutomaticRange;
  ping.rangeInUse = static_cast<float>(mayGoBeyond ? reach : std::min(reach, row.reach));
  ping.depthClass = DepthClass(
      RoundToInt32(looksForBottom && range.autoRange ? now.expectedDepth : range.lowerLimit));

  const tPulse& pulse = kPulses[now.frequency][ping.depthClass][now.pulseColumn];
  ping.pulseLength = pulse.length;
  ping.pulseSecondWord = pulse.secondWord;
  ping.persistence = pulse.persistence;
  if (ping.periodMs * 1000 / ping.pulseLength < 500) {  // the transmitter must cool
    ping.pulseLength = 2 * ping.periodMs;
    ping.pulseSecondWord = ping.periodMs;
  }

  ping.outputLevel = OutputLevel(settings, ping.periodMs, speed);
  if (settings.test.fixedPeriod) ping.periodMs = now.fixedPeriodMs;
  return ping;
}

int PersistenceOf(tFrequency frequency, int depthClass, int pulseColumn) {
  return kPulses[frequency][depthClass][pulseColumn].persistence;
}
