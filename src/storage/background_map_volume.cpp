#include "storage/background_map_volume.h"

#include <algorithm>
#include <array>

#include "core/little_endian.h"
#include "host/folder.h"
#include "kernel/host_wait.h"
#include "kernel/start.h"
#include "storage/file_type.h"

namespace {

struct tKind {
  int kind;
  const char* name;
  int type;
};

constexpr int kBackgroundMap = 5;
constexpr tKind kKinds[] = {
    {kBackgroundMap, "Background Map.bt5", kBackgroundMapFile},
    {10, "Seaquill Demo.bt5", kDemoMapFile},
    {15, "Seaquill Tides.bt5", kDemoMapFile},
    {20, "Seaquill Currents.bt5", kDemoMapFile},
    {1000, "Demo Thalassor Map.001", kChartFile},
    {2000, "Demo Sonar Chart.blg", kDemoSonarChartFile},
    {3000, "Ice Demo Sonar Chart.blg", kIceDemoSonarChartFile},
    {4000, "Demo Radar Log.brl", kDemoRadarLogFile},
    {5000, "demo overlay.bdx", kDemoOverlayFile},
};

constexpr int kMostParts = 10;
/** Room for all of them in the flash memory that the packed file stands for. */
constexpr int64_t kRoom = 220 << 20;
constexpr uint16_t kHasDirectory = 0x5AA5;
constexpr uint16_t kIsOneMap = 0xAA55;

host::tFile OpenContainer(int instance) {
  const std::string name = "BackGroundMap220.sp" + std::to_string(instance);
  host::tFile file;
  for (const char* folder : {"/", "/../"}) {
    if (!file.IsOpen())
      file = host::tFile(host::HostPath(HostFiles().folder + folder + name),
                         host::tFile::tAccess::Read);
  }
  return file;
}

}  // namespace

void tBackgroundMapVolume::Mount() {
  Reset();
  container = OpenContainer(instance);
  std::array<uint8_t, 512> header{};
  container.ReadAt(0, header.data(), header.size());
  const uint16_t mark = LoadLittle<uint16_t>(header.data());
  if (mark == kIsOneMap) {
    AddPart(kBackgroundMap, 0, static_cast<uint32_t>(std::min(container.Size(), kRoom)));
  } else if (mark == kHasDirectory) {
    const int parts = std::min<int>(LoadLittle<uint16_t>(&header[10]), kMostParts);
    for (const uint8_t* part = &header[14]; part < &header[14] + 10 * parts; part += 10) {
      AddPart(LoadLittle<uint16_t>(part + 8), LoadLittle<uint32_t>(part),
              LoadLittle<uint32_t>(part + 4));
    }
  }
  present = mounted = !files.empty();
}

void tBackgroundMapVolume::AddPart(int kind, uint32_t start, uint32_t size) {
  if (int64_t(start) + size > std::min(container.Size(), kRoom)) return;
  const auto known = std::find_if(std::begin(kKinds), std::end(kKinds),
                                  [&](const tKind& k) { return k.kind == kind; });
  tStoredFile file;
  file.name = known == std::end(kKinds) ? "Unknown" : known->name;
  file.fileType = known == std::end(kKinds) ? kUnknownFile : known->type;
  file.place = static_cast<int>(start);
  file.size = static_cast<int32_t>(size);
  AddFile(std::move(file));
}

bool tBackgroundMapVolume::Read(tStoredFile& file, int32_t offset, std::span<uint8_t> out) {
  const size_t inFile = std::min(out.size(), static_cast<size_t>(file.size - offset));
  return ReadAside(container, int64_t(file.place) + offset, out.data(), inFile) == inFile;
}
