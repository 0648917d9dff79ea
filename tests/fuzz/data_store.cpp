// links: userdata
#include <unistd.h>

#include <filesystem>
#include <map>

#include "fuzz/fuzz.h"
#include "userdata/stored_objects.h"

namespace {

using tObjects = std::map<tObjectKey, tByteArray>;

tObjects Load(tStoredObjects& store) {
  tObjects objects;
  store.Load([&](const tObjectKey& key, tMemoryStream& body) {
    objects[key].assign(body.Bytes().begin(), body.Bytes().end());
  });
  return objects;
}

/** A few objects as a unit leaves them. */
std::string MakeStore() {
  const std::string path = std::filesystem::temp_directory_path() / "fuzz_seed.dat";
  tDSStore flash;
  flash.Open(path);
  tStoredObjects store(flash);
  Load(store);
  for (std::int16_t i = 0; i < 9; ++i) {
    store.Put({tDSType::Setting, i}, tByteArray(i * i * 13, static_cast<std::uint8_t>(i)));
  }
  std::string bytes(2000, '\0');
  host::tFile(path, host::tFile::tAccess::Read).ReadAt(0, bytes.data(), bytes.size());
  std::filesystem::remove(path);
  return bytes;
}

/** Starts a unit with this flash, uses it for a while, and looks whether anything got lost. */
bool LosesNothing(std::span<const std::uint8_t> bytes) {
  const std::string path =
      std::filesystem::temp_directory_path() / ("fuzz_" + std::to_string(getpid()) + ".dat");
  host::tFile(path, host::tFile::tAccess::Create).WriteAt(0, bytes.data(), bytes.size());
  tObjects objects;
  {
    tDSStore flash;
    flash.Open(path);
    tStoredObjects store(flash);
    objects = Load(store);
    for (int i = 0; i < 40; ++i) {
      const tObjectKey key{tDSType::Setting, static_cast<std::int16_t>(i % 30)};
      const tByteArray body(i * 100, static_cast<std::uint8_t>(i));
      if (store.Put(key, body)) objects[key] = body;
      if (i % 3 == 0 && !objects.empty()) {
        store.Remove(objects.begin()->first);
        objects.erase(objects.begin());
      }
      if (i % 7 == 0) store.DeleteReplaced();
      store.Compact();
    }
  }
  tDSStore flash;
  flash.Open(path);
  tStoredObjects store(flash);
  const bool isSame = Load(store) == objects;
  std::filesystem::remove(path);
  return isSame;
}

}  // namespace

/** Whatever the flash holds, at its start or all over: sound objects stay, and the rest does no
 *  harm. */
bool FuzzDataStore(std::span<const std::uint8_t> bytes) {
  if (bytes.empty() || !LosesNothing(bytes)) return bytes.empty();
  tByteArray all(tFlashImage::kSize);
  for (std::size_t i = 0; i < all.size(); ++i) all[i] = bytes[i % bytes.size()];
  return LosesNothing(all);
}
FUZZ(FuzzDataStore, {MakeStore()})
