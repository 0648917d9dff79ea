#include "pages/shown_satellites.h"

#include <algorithm>

double tShownSatellite::Strength() const {
  constexpr double kWeakest = 15, kStrongest = 50;
  return std::clamp((signal - kWeakest) / (kStrongest - kWeakest), 0.0, 1.0);
}

std::vector<tShownSatellite> ShownSatellites(const tSatelliteStatus& status) {
  std::vector<tShownSatellite> shown;
  const auto add = [&](int prn, double azimuth, double elevation) {
    tShownSatellite satellite{.prn = prn, .azimuth = azimuth, .elevation = elevation};
    const auto channel = std::ranges::find(status.channels, prn, &tGpsChannel::prn);
    if (channel != status.channels.end()) {
      satellite.used = channel->used;
      satellite.corrected = channel->differential;
      satellite.signal = channel->signal;
    }
    shown.push_back(satellite);
  };
  for (int i = 0; i < status.count; ++i) {
    const tGpsSatellite& satellite = status.satellites.at(static_cast<std::size_t>(i));
    add(satellite.prn, satellite.azimuth, satellite.elevation);
  }
  if (!shown.empty()) return shown;
  for (const tGpsChannel& channel : status.channels) {
    // Two channels may follow the same one.
    const bool isNew = std::ranges::find(shown, channel.prn, &tShownSatellite::prn) == shown.end();
    if (channel.prn != 0 && isNew) add(channel.prn, 0, 0);
  }
  return shown;
}
