#include "radar/target_list.h"

#include <algorithm>
#include <cmath>

#include "core/geo/great_circle.h"
#include "core/text/number_text.h"

namespace {

// An echo begins above the first strength and lasts while it is above the second.
constexpr int kEchoBegins = 10, kEchoLasts = 9;
constexpr int kNoiseSum = 20;
constexpr double kSameTargetNm = 1;
constexpr int kMostMissed = 3;

}  // namespace

void tTargetList::Update(const tRadarTargetLabel& label) {
  const auto found = std::ranges::find(targets, label.key, &tRadarTarget::key);
  if (found != targets.end()) static_cast<tRadarTargetLabel&>(*found) = label;
}

void tTargetList::Delete(std::int32_t key) {
  std::erase_if(targets, [&](const tRadarTarget& target) { return target.key == key; });
}

void tTargetList::Acquire(const tLatLon& boat, const tRadarSpoke& spoke) {
  const auto& samples = spoke.samples;
  for (std::size_t i = 0; i < samples.size(); ++i) {
    if (samples[i] <= kEchoBegins) continue;
    const double nauticalMiles = static_cast<double>(i) * spoke.nauticalMilesPerSample;
    int sum = 0;
    for (; i < samples.size() && samples[i] > kEchoLasts; ++i) sum += samples[i];
    if (sum <= kNoiseSum) continue;
    tLatLon echo = boat;
    echo.Offset(nauticalMiles, spoke.angle);
    Follow(echo);
  }
}

void tTargetList::Follow(const tLatLon& echo) {
  const auto known = std::ranges::find_if(targets, [&](const tRadarTarget& target) {
    return std::abs(RhumbDistanceNm(tLatLon(target.Position()), echo)) < kSameTargetNm;
  });
  if (known != targets.end()) {
    const auto after = [](int point) { return (point + 1) % tRadarTarget::kTrackPoints; };
    known->newest = after(known->newest);
    if (known->newest == known->oldest) known->oldest = after(known->oldest);
    known->track[known->newest] = tMercatorPoint(echo);
    known->missed = 0;
  } else if (targets.size() < kMostTargets) {
    tRadarTarget& target = targets.emplace_back();
    target.key = nextKey++;
    target.name = tString("R") + IntText(target.key);
    target.track[0] = tMercatorPoint(echo);
  }
}

void tTargetList::EndSweep() {
  for (tRadarTarget& target : targets) ++target.missed;
  std::erase_if(targets, [](const tRadarTarget& target) { return target.missed > kMostMissed; });
}
