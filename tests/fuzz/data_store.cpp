// links: storage
#include <unistd.h>

#include <filesystem>
#include <map>

#include "fuzz/fuzz.h"
#include "storage/datastore/ds_store.h"

namespace {

using tBytes = std::vector<std::uint8_t>;

tBytes Read(tDSStore& store, int length) {
  tBytes payload(length);
  store.ReadBytes(payload);
  return payload;
}

std::optional<int> Write(tDSStore& store, const tBytes& payload) {
  store.BeginObject(tDSType::Setting);
  store.WriteBytes(payload);
  return store.CommitObject();
}

/** A few objects as a unit leaves them. */
std::string MakeStore() {
  const std::string path = std::filesystem::temp_directory_path() / "fuzz_seed.dat";
  tDSStore store;
  store.Open(path);
  store.Scan([](const tDSObject&) {});
  for (int i = 0; i < 9; ++i) Write(store, tBytes(i * i * 13, static_cast<std::uint8_t>(i)));
  std::string bytes(2000, '\0');
  host::tFile(path, host::tFile::tAccess::Read).ReadAt(0, bytes.data(), bytes.size());
  std::filesystem::remove(path);
  return bytes;
}

/** Starts a unit with this flash, uses it for a while, and looks whether anything got lost. */
bool LosesNothing(std::span<const std::uint8_t> flash) {
  const std::string path =
      std::filesystem::temp_directory_path() / ("fuzz_" + std::to_string(getpid()) + ".dat");
  host::tFile(path, host::tFile::tAccess::Create).WriteAt(0, flash.data(), flash.size());
  std::map<int, tBytes> objects;
  {
    tDSStore store;
    store.Open(path);
    store.Scan([&](const tDSObject& found) { objects[found.address] = Read(store, found.length); });
    for (int i = 0; i < 40; ++i) {
      const tBytes payload(i * 100, static_cast<std::uint8_t>(i));
      if (const auto address = Write(store, payload)) objects[*address] = payload;
      if (i % 3 == 0 && !objects.empty()) {
        store.DeleteObject(objects.begin()->first);
        objects.erase(objects.begin());
      }
      store.Compact([&](const tDSObject& copy, int oldAddress) {
        auto moved = objects.extract(oldAddress);
        if (moved.empty()) return false;
        moved.key() = copy.address;
        objects.insert(std::move(moved));
        return true;
      });
    }
  }
  tDSStore store;
  store.Open(path);
  std::map<int, tBytes> kept;
  store.Scan([&](const tDSObject& found) { kept[found.address] = Read(store, found.length); });
  std::filesystem::remove(path);
  return kept == objects;
}

}  // namespace

/** Whatever the flash holds, at its start or all over: sound objects stay, and the rest does no
 *  harm. */
bool FuzzDataStore(std::span<const std::uint8_t> bytes) {
  if (bytes.empty() || !LosesNothing(bytes)) return bytes.empty();
  tBytes all(tFlashImage::kSize);
  for (std::size_t i = 0; i < all.size(); ++i) all[i] = bytes[i % bytes.size()];
  return LosesNothing(all);
}
FUZZ(FuzzDataStore, {MakeStore()})
