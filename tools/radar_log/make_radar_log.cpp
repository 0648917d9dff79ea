// make_radar_log ISLAND.txt LOG: a boat runs in to the practice island, between the buoys of its
// harbour, and records whole turns of its radar at a range of one mile.

#include <cmath>
#include <cstdio>
#include <fstream>
#include <sstream>

#include "radar/link/radar_link.h"
#include "radar/logs/radar_log_format.h"
#include "radar_log/simulated_scanner.h"

namespace {

constexpr int kTurns = 100;
constexpr int kStepMs = 5;  // a spoke
constexpr int kBlockSize = 300;
constexpr tLatLon kIsland = tLatLon::Degrees(41.38, -71.33);

constexpr tVessel kOwn{{40, 1560}, 176, 6};
const std::vector<tVessel> kOthers = {{{-900, 1500}, 75, 19, 14},
                                      {{700, 2500}, 235, 12, 70},
                                      {{120, 700}, 15, 7, 12},
                                      {{1500, 1150}, 285, 24, 10},
                                      {{-1300, 2300}, 140, 5, 16},
                                      {{-250, 560}, 0, 0, 12},
                                      // The buoys and beacons of the practice chart.
                                      {{60, 2150}, 0, 0, 4},
                                      {{230, 1620}, 0, 0, 3},
                                      {{-110, 1620}, 0, 0, 3},
                                      {{180, 1220}, 0, 0, 2},
                                      {{-60, 1220}, 0, 0, 2},
                                      {{260, 860}, 0, 0, 2},
                                      {{640, 1300}, 0, 0, 2},
                                      {{1300, 1990}, 0, 0, 3},
                                      {{1300, 1250}, 0, 0, 2},
                                      {{780, 1600}, 0, 0, 2},
                                      {{-830, 1610}, 0, 0, 3}};

/** The points behind each "shore ~". */
std::vector<std::vector<tSpot>> ReadShores(const char* path) {
  std::vector<std::vector<tSpot>> shores;
  std::ifstream file(path);
  bool isShore = false;
  for (std::string line; std::getline(file, line);) {
    if (!line.starts_with(' ') && (isShore = line.starts_with("shore "))) shores.emplace_back();
    std::istringstream words(isShore ? line : "");
    for (std::string word; words >> word;) {
      tSpot spot;
      if (std::sscanf(word.c_str(), "%lf,%lf", &spot.east, &spot.north) == 2)
        shores.back().push_back(spot);
    }
  }
  return shores;
}

struct tWiredRadar : tScannerPort {
  explicit tWiredRadar(const tSeascape& sea) : scanner({.warmUpSeconds = 1}, sea) {}

  void Send(scanner::tBytes bytes) override { scanner.Hear({bytes.begin(), bytes.end()}); }
  void Run(int ms) {
    for (; ms > 0; ms -= kStepMs) {
      const std::string bytes = scanner.Run(kStepMs);
      link.Receive(tByteArray(bytes.begin(), bytes.end()));
      link.Tick(kStepMs);
    }
  }

  tSimulatedScanner scanner;
  tRadarLink link{*this};
};

tRadarNavRecord NavRecord(double seconds) {
  const tSpot at = kOwn.At(seconds);
  tLatLon position = kIsland;
  position.Offset(std::hypot(at.east, at.north) / 1852, std::atan2(at.east, at.north));
  return {static_cast<std::uint32_t>(seconds * 1000),
          {tMercatorPoint(position), true, kOwn.knots, kOwn.course * kRadiansPerDegree, {0, true}}};
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 3) return 2;
  const tSeascape sea{kOwn, kOthers, ReadShores(argv[1]), 1};
  tWiredRadar radar(sea);
  radar.link.RequestPowerOn();
  radar.Run(3000);
  radar.link.StartTransmit();
  radar.Run(3000);
  if (sea.islands.empty() || !radar.link.Image()) {
    std::fputs("make_radar_log: no coast, or no picture of it\n", stderr);
    return 1;
  }

  std::ofstream file(argv[2], std::ios::binary);
  const auto write = [&](const tByteArray& bytes) {
    file.write(reinterpret_cast<const char*>(bytes.data()), std::ssize(bytes));
  };
  write(tRadarLogHeader{0, kBlockSize, {"Demo", "", "", radar.link.Status().model.name}}.Encode());
  for (int step = 0; step < kTurns * 360; ++step, radar.Run(kStepMs)) {
    if (step * kStepMs % 1000 == 0)
      write(EncodeNavRecord(NavRecord(radar.scanner.Seconds()), kBlockSize));
    const int degrees = step % 360;
    write(EncodeSpoke({static_cast<float>(degrees * kRadiansPerDegree),
                       1.0F / tScannerImage::kRadius, radar.link.NextSpoke(degrees)},
                      kBlockSize));
  }
  return file.flush() ? 0 : 1;
}
