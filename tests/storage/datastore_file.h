#pragma once

#include <gtest/gtest.h>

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
