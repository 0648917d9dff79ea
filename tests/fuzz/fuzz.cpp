#include "fuzz/fuzz.h"

#include <chrono>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <random>

#include "bench/project_file.h"

namespace {

std::string input;      // what the reader is reading now
std::string inputFile;  // where it goes when the reader falls over it

void SaveInput() { std::ofstream(inputFile, std::ios::binary) << input; }

void OnCrash(int signal) {
  SaveInput();
  std::signal(signal, SIG_DFL);
  std::raise(signal);
}

long Setting(const char* name, long standard) {
  const char* value = std::getenv(name);
  return value ? std::atol(value) : standard;
}

std::string FileBytes(const std::filesystem::path& path) {
  std::ifstream file(path, std::ios::binary);
  return {std::istreambuf_iterator<char>(file), {}};
}

class tMutator {
 public:
  explicit tMutator(std::vector<std::string> seeds)
      : seeds(std::move(seeds)), random(static_cast<unsigned>(Setting("FUZZ_SEED", 1))) {}

  std::string Next() {
    std::string bytes = seeds[Below(seeds.size())];
    for (std::size_t changes = 1 + Below(6); changes > 0; --changes) Change(bytes);
    return bytes;
  }

 private:
  std::size_t Below(std::size_t n) { return n < 2 ? 0 : random() % n; }

  void Change(std::string& bytes) {
    constexpr std::int64_t kEdges[] = {0,          1,      -1,     0x7F,    0x80,
                                       0xFF,       0x7FFF, 0x8000, 0xFFFF,  0x7FFFFFFF,
                                       0x80000000, 16,     1024,   0x10000, -2};
    const std::size_t at = Below(bytes.size());
    const std::size_t length = std::min(bytes.size() - at, 1 + Below(32));
    switch (Below(7)) {
      case 0:
        if (!bytes.empty()) bytes[at] ^= static_cast<char>(1 << Below(8));
        break;
      case 1:
        if (!bytes.empty()) bytes[at] = static_cast<char>(random());
        break;
      case 2: {  // a number at the edge of its range, in one to four bytes
        const std::int64_t edge = kEdges[Below(std::size(kEdges))];
        const std::size_t width = std::min(bytes.size() - at, std::size_t{1} << Below(3));
        for (std::size_t i = 0; i < width; ++i) bytes[at + i] = static_cast<char>(edge >> 8 * i);
        break;
      }
      case 3:
        bytes.erase(at, length);
        break;
      case 4:
        bytes.insert(Below(bytes.size()), bytes.substr(at, length));
        break;
      case 5:
        bytes.resize(at);
        break;
      case 6: {  // goes on as another seed does
        const std::string& other = seeds[Below(seeds.size())];
        bytes.replace(at, std::string::npos, other, Below(other.size()), std::string::npos);
        break;
      }
    }
  }

  std::vector<std::string> seeds;
  std::mt19937 random;
};

}  // namespace

void fuzz::Play(const std::string& name,
                const std::function<bool(std::span<const std::uint8_t>)>& reader,
                std::vector<std::string> seeds) {
  const std::filesystem::path folder = bench::ProjectFile("tests/fuzz/seeds/") + name;
  if (std::filesystem::exists(folder)) {
    for (auto& file : std::filesystem::directory_iterator(folder)) {
      seeds.push_back(FileBytes(file.path()));
    }
  }
  if (const char* find = std::getenv("FUZZ_INPUT")) seeds = {FileBytes(find)};
  ASSERT_FALSE(seeds.empty()) << "a reader needs a good input to start from";

  inputFile = name + ".input";
  for (int signal : {SIGSEGV, SIGABRT, SIGFPE, SIGILL, SIGBUS}) std::signal(signal, OnCrash);
  const auto play = [&](std::string bytes) {
    input = std::move(bytes);
    const std::vector<std::uint8_t> exact(input.begin(), input.end());  // ends where the input ends
    const bool sound = reader(exact);
    if (!sound) SaveInput();
    EXPECT_TRUE(sound) << "see " << inputFile;
    return sound;
  };

  for (const std::string& seed : seeds) {
    if (!play(seed)) return;
  }
  if (std::getenv("FUZZ_INPUT")) return;
  tMutator mutator(seeds);
  const auto end =
      std::chrono::steady_clock::now() + std::chrono::milliseconds(Setting("FUZZ_MS", 150));
  while (std::chrono::steady_clock::now() < end) {
    if (!play(mutator.Next())) return;
  }
}
