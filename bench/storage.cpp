// links: storage
#include <filesystem>
#include <fstream>

#include "host/file.h"
#include "kernel/start.h"
#include "pairs.h"
#include "storage/block_cache.h"
#include "storage/fat/fat_files.h"
#include "storage/file_reader.h"
#include "storage/file_writer.h"
#include "storage/volume_manager.h"

namespace {

constexpr int kBlock = 32 * 1024;
constexpr int kBlocks = 32 * 1024 * 1024 / kBlock;
constexpr int kFiles = 2000;

std::string folder;
std::vector<uint8_t> block(kBlock, 'x');

void MakeFile(const std::string& path, int64_t bytes) {
  std::ofstream(path).close();
  std::filesystem::resize_file(path, uintmax_t(bytes));
}

/** A file as streams read it; a cached one for the first time. */
void ReadDrive(benchmark::State& state, int drive, bool cached) {
  for (auto _ : state) {
    state.PauseTiming();
    BlockCache().Clear();
    state.ResumeTiming();
    tFileReader reader;
    reader.OpenByName(drive, "Long", cached);
    for (int i = 0; i < kBlocks; i++) reader.ReadBytes(block);
    if (reader.IsClosed()) state.SkipWithError("drive");
  }
}

void ReadPlain(benchmark::State& state) {
  host::tFile file(folder + "/plain", host::tFile::tAccess::Read);
  for (auto _ : state)
    for (int i = 0; i < kBlocks; i++)
      if (file.ReadAt(int64_t(i) * kBlock, block.data(), kBlock) != kBlock)
        state.SkipWithError("file");
}

bool WriteLongFile() {
  tFileWriter writer;
  if (!writer.Open(0, {.name = "Long"}, false)) return false;
  for (int i = 0; i < kBlocks; i++) writer.WriteBytes(block);
  return writer.Close();
}

/** The files are overwritten, so that the PC makes no room for them while the time runs. */
void WriteCard(benchmark::State& state) {
  for (auto _ : state)
    if (!WriteLongFile()) state.SkipWithError("card");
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
    FatMkdir("A:\\Many");
    for (int i = 0; i < kFiles; i++) {
      const int file = FatOpen("A:\\Many\\" + FileName(i), kFatWrite | kFatCreate);
      if (FatWrite(file, block.data(), 100) != 100 || FatClose(file) != 0)
        state.SkipWithError("card");
    }
    int files = 0;
    tFindData found;
    for (bool more = FatFindFirst(found, "A:\\Many\\*.DAT"); more; more = FatFindNext(found))
      files++;
    FatFindClose(found);
    if (files != kFiles) state.SkipWithError("listing");
    state.PauseTiming();
    for (int i = 0; i < kFiles; i++) FatUnlink("A:\\Many\\" + FileName(i));
    FatRmdir("A:\\Many");
    state.ResumeTiming();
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
BENCHMARK_CAPTURE(ReadDrive, card, 0, false)->Name("read/ours");
BENCHMARK(ReadPlain)->Name("read/yardstick");
BENCHMARK_CAPTURE(ReadDrive, card, 0, true)->Name("cached_card/ours");
BENCHMARK(ReadPlain)->Name("cached_card/yardstick");
BENCHMARK_CAPTURE(ReadDrive, maps, 1, true)->Name("cached_maps/ours");
BENCHMARK(ReadPlain)->Name("cached_maps/yardstick");
BENCHMARK(FolderOnCard)->Name("folder/ours")->UseRealTime();
BENCHMARK(FolderByMtools)->Name("folder/yardstick")->UseRealTime();

}  // namespace

int main(int argc, char** argv) {
  char name[] = "/tmp/bench_storage_XXXXXX";
  folder = mkdtemp(name);
  std::filesystem::create_directory(folder + "/Many");
  for (int i = 0; i < kFiles; i++)
    std::ofstream(folder + "/Many/" + FileName(i)) << std::string(100, 'x');
  for (const char* image : {"/card.img", "/mtools.img"}) MakeFile(folder + image, 64 << 20);
  // PCs lay clusters on the bounds of their pages.
  if (system(("PATH=$PATH:/usr/sbin mkfs.fat -s 8 " + folder + "/card.img >/dev/null").c_str()) !=
      0)
    return 1;
  host::tFile plain(folder + "/plain", host::tFile::tAccess::Create);
  for (int i = 0; i < kBlocks; i++) plain.WriteAt(int64_t(i) * kBlock, block.data(), kBlock);
  std::filesystem::create_directory(folder + "/Maps0");
  std::filesystem::copy_file(folder + "/plain", folder + "/Maps0/Long");
  SetProgramPath(folder + "/unit");
  VolumeManager().MediaCheck();
  if (!WriteLongFile()) return 1;

  const int result = RunPairs(argc, argv);
  std::filesystem::remove_all(folder);
  return result;
}
