// links: storage
#include <filesystem>

#include "core/checksum.h"
#include "pairs.h"
#include "storage/datastore/ds_store.h"

namespace {

std::string file;

/** Writes small objects until none finds room any more. */
void FillStore() {
  tDSStore store;
  store.Open(file);
  store.Scan([](const tDSObject&) {});
  std::optional<int> written;
  do {
    store.BeginObject(tDSType::Setting);
    for (int i = 0; i < 15; ++i) store.WriteInt32(i * 1234567);
    written = store.CommitObject();
  } while (written);
}

void StartUp(benchmark::State& state) {
  for (auto _ : state) {
    tDSStore store;
    if (store.Open(file) != tFlashImage::tOpened::Kept) state.SkipWithError("no store");
    int sum = 0;
    store.Scan([&](const tDSObject& found) {
      for (int i = 0; i < found.length; i += 4) {
        int value = 0;
        store.ReadInt32(value);
        sum += value;
      }
    });
    benchmark::DoNotOptimize(sum);
  }
}

void ReadAndSum(benchmark::State& state) {
  for (auto _ : state) {
    std::vector<std::uint8_t> bytes(tFlashImage::kSize);
    host::tFile(file, host::tFile::tAccess::Read).ReadAt(0, bytes.data(), bytes.size());
    benchmark::DoNotOptimize(Crc16(bytes));
  }
}

BENCHMARK(StartUp)->Name("start-up/ours")->Unit(benchmark::kMillisecond);
BENCHMARK(ReadAndSum)->Name("start-up/yardstick")->Unit(benchmark::kMillisecond);

}  // namespace

int main(int argc, char** argv) {
  char folder[] = "/tmp/bench_datastore_XXXXXX";
  file = std::string(mkdtemp(folder)) + "/unit.dat";
  FillStore();
  const int result = RunPairs(argc, argv);
  std::filesystem::remove_all(folder);
  return result;
}
