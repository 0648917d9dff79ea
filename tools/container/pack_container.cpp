// pack_container OUT [KIND FILE]...: the files of the unit's built-in flash behind their directory.

#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include <string>

namespace {

constexpr size_t kSector = 512;
constexpr int kMostFiles = 10;
constexpr size_t kCountAt = 10;
constexpr size_t kEntriesAt = 14;
constexpr size_t kEntrySize = 10;

void Store(std::string& bytes, size_t at, size_t value, int width) {
  for (int i = 0; i < width; ++i) bytes[at + i] = static_cast<char>(value >> 8 * i);
}

int Fail(const char* what, const char* detail = "") {
  std::fprintf(stderr, "pack_container: %s%s\n", what, detail);
  return 1;
}

}  // namespace

int main(int argc, char** argv) {
  const int files = (argc - 2) / 2;
  if (argc % 2 != 0 || files > kMostFiles) return Fail("OUT and at most ten times KIND FILE");

  std::string container = "\xA5\x5A";
  container.resize(kSector);
  Store(container, kCountAt, files, 2);
  for (int i = 0; i < files; ++i) {
    const char* path = argv[3 + 2 * i];
    std::ifstream file(path, std::ios::binary);
    if (!file) return Fail("cannot read ", path);
    const size_t start = container.size();
    container.append(std::istreambuf_iterator<char>(file), {});
    const size_t entry = kEntriesAt + kEntrySize * i;
    Store(container, entry, start, 4);
    Store(container, entry + 4, container.size() - start, 4);
    Store(container, entry + 8, std::atoi(argv[2 + 2 * i]), 2);
    container.resize((container.size() + kSector - 1) / kSector * kSector);
  }

  // A unit that is running keeps the container that it has opened.
  const std::string fresh = std::string(argv[1]) + ".new";
  std::ofstream out(fresh, std::ios::binary);
  out << container;
  out.close();
  if (!out || std::rename(fresh.c_str(), argv[1]) != 0) return Fail("cannot write ", argv[1]);
}
