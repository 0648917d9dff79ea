// links: storage
#include <filesystem>
#include <fstream>

#include "../tests/storage/image_device.h"
#include "host/file.h"
#include "pairs.h"
#include "storage/fat/fat_files.h"

namespace {

constexpr int kBlock = 32 * 1024;
constexpr int kBlocks = 32 * 1024 * 1024 / kBlock;
constexpr int kFiles = 2000;

std::string folder;
std::vector<char> block(kBlock, 'x');

void MakeFile(const std::string& path, int64_t bytes) {
  std::ofstream(path).close();
  std::filesystem::resize_file(path, uintmax_t(bytes));
}

void ReadCard(benchmark::State& state) {
  const int file = FatOpen("A:\\long file", kFatRead);
  for (auto _ : state) {
    FatLseek(file, 0, tFatSeek::Start);
    for (int i = 0; i < kBlocks; i++)
      if (FatRead(file, block.data(), kBlock) != kBlock) state.SkipWithError("card");
  }
  FatClose(file);
}

void ReadPlain(benchmark::State& state) {
  host::tFile file(folder + "/plain", host::tFile::tAccess::Read);
  for (auto _ : state)
    for (int i = 0; i < kBlocks; i++)
      if (file.ReadAt(int64_t(i) * kBlock, block.data(), kBlock) != kBlock)
        state.SkipWithError("file");
}

/** The files are overwritten, so that the PC makes no room for them while the time runs. */
void WriteCard(benchmark::State& state) {
  for (auto _ : state) {
    const int file = FatOpen("A:\\long file", kFatWrite | kFatTruncate);
    for (int i = 0; i < kBlocks; i++)
      if (FatWrite(file, block.data(), kBlock) != kBlock) state.SkipWithError("card");
    if (FatClose(file) != 0) state.SkipWithError("card");
  }
}

void WritePlain(benchmark::State& state) {
  host::tFile file(folder + "/plain", host::tFile::tAccess::Write);
  for (auto _ : state)
    for (int i = 0; i < kBlocks; i++)
      if (!file.WriteAt(int64_t(i) * kBlock, block.data(), kBlock)) state.SkipWithError("file");
}

/** Short names: with long ones mcopy takes minutes. */
std::string FileName(int i) { return "WPT" + std::to_string(10000 + i) + ".DAT"; }

void FolderOnCard(benchmark::State& state) {
  for (auto _ : state) {
    state.PauseTiming();
    FatReformat(1);
    state.ResumeTiming();
    FatMkdir("B:\\Many");
    for (int i = 0; i < kFiles; i++) {
      const int file = FatOpen("B:\\Many\\" + FileName(i), kFatWrite | kFatCreate);
      if (FatWrite(file, block.data(), 100) != 100 || FatClose(file) != 0)
        state.SkipWithError("card");
    }
    int files = 0;
    tFindData found;
    for (bool more = FatFindFirst(found, "B:\\Many\\*.DAT"); more; more = FatFindNext(found))
      files++;
    FatFindClose(found);
    if (files != kFiles) state.SkipWithError("listing");
  }
}

void FolderByMtools(benchmark::State& state) {
  const std::string copy = "mcopy -i " + folder + "/mtools.img -s " + folder + "/Many ::";
  const std::string list = "mdir -i " + folder + "/mtools.img ::Many >/dev/null";
  for (auto _ : state) {
    state.PauseTiming();
    const bool made = system(("mformat -i " + folder + "/mtools.img -c 8 ::").c_str()) == 0;
    state.ResumeTiming();
    if (!made || system(copy.c_str()) != 0 || system(list.c_str()) != 0)
      state.SkipWithError("mtools");
  }
}

BENCHMARK(WriteCard)->Name("write/ours");
BENCHMARK(WritePlain)->Name("write/yardstick");
BENCHMARK(ReadCard)->Name("read/ours");
BENCHMARK(ReadPlain)->Name("read/yardstick");
BENCHMARK(FolderOnCard)->Name("folder/ours")->UseRealTime();
BENCHMARK(FolderByMtools)->Name("folder/yardstick")->UseRealTime();

}  // namespace

int main(int argc, char** argv) {
  char name[] = "/tmp/bench_storage_XXXXXX";
  folder = mkdtemp(name);
  std::filesystem::create_directory(folder + "/Many");
  for (int i = 0; i < kFiles; i++)
    std::ofstream(folder + "/Many/" + FileName(i)) << std::string(100, 'x');
  for (const char* image : {"/a.img", "/b.img", "/mtools.img"}) MakeFile(folder + image, 64 << 20);
  // PCs lay clusters on the bounds of their pages.
  if (system(("PATH=$PATH:/usr/sbin mkfs.fat -s 8 " + folder + "/a.img >/dev/null").c_str()) != 0)
    return 1;
  tImageDevice cards[] = {tImageDevice(folder + "/a.img"), tImageDevice(folder + "/b.img")};
  for (int drive : {0, 1}) FatAttach(drive, &cards[drive]);
  const int file = FatOpen("A:\\long file", kFatWrite | kFatCreate);
  for (int i = 0; i < kBlocks; i++) FatWrite(file, block.data(), kBlock);
  FatClose(file);
  host::tFile plain(folder + "/plain", host::tFile::tAccess::Create);
  for (int i = 0; i < kBlocks; i++) plain.WriteAt(int64_t(i) * kBlock, block.data(), kBlock);

  const int result = RunPairs(argc, argv);
  for (int drive : {0, 1}) FatAttach(drive, nullptr);
  std::filesystem::remove_all(folder);
  return result;
}
