#pragma once

#include <gtest/gtest.h>
#include <sys/resource.h>

#include <csignal>
#include <filesystem>
#include <string>
#include <vector>

#include "host/file.h"
#include "storage/datastore/ds_store.h"

inline std::string Payload(tDSStore& store, int length) {
  std::string text(length, '\0');
  store.ReadBytes({reinterpret_cast<std::uint8_t*>(text.data()), text.size()});
  return text;
}

inline std::optional<int> Write(tDSStore& store, tDSType type, const std::string& payload) {
  store.BeginObject(type);
  store.WriteBytes({reinterpret_cast<const std::uint8_t*>(payload.data()), payload.size()});
  return store.CommitObject();
}

/** The payloads in the order of the log. */
inline std::vector<std::string> ScanPayloads(tDSStore& store) {
  std::vector<std::string> payloads;
  store.Scan([&](const tDSObject& found) { payloads.push_back(Payload(store, found.length)); });
  return payloads;
}

/** As long as it lives, the PC's disk takes nothing from a place in a file on. */
class tFailingDisk {
 public:
  explicit tFailingDisk(rlim_t from) {
    std::signal(SIGXFSZ, SIG_IGN);
    getrlimit(RLIMIT_FSIZE, &usual);
    const rlimit failing{from, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &failing);
  }
  ~tFailingDisk() { setrlimit(RLIMIT_FSIZE, &usual); }

 private:
  rlimit usual;
};

/** A data store's file in a folder of its own. */
class tDataStoreFile : public testing::Test {
 protected:
  tDataStoreFile() {
    char name[] = "/tmp/data_store_XXXXXX";
    folder = mkdtemp(name);
    path = folder + "/unit.dat";
  }
  ~tDataStoreFile() override { std::filesystem::remove_all(folder); }

  void Poke(int address, const std::string& bytes) {
    host::tFile(path, host::tFile::tAccess::Create).WriteAt(address, bytes.data(), bytes.size());
  }
  std::string Peek(int address, int count) {
    std::string bytes(count, '\0');
    host::tFile(path, host::tFile::tAccess::Read).ReadAt(address, bytes.data(), bytes.size());
    return bytes;
  }

  std::string folder, path;
};
