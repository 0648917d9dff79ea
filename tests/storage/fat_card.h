#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <random>
#include <string>
#include <vector>

#include "image_device.h"
#include "storage/fat/fat_files.h"

inline std::string Noise(size_t bytes, uint32_t seed) {
  std::minstd_rand random(seed + 1);
  std::string text(bytes, '\0');
  for (char& c : text) c = char(random() >> 8);
  return text;
}

inline bool WriteCardFile(const std::string& path, const std::string& content) {
  const int file = FatOpen(path, kFatReadWrite | kFatCreate | kFatTruncate);
  if (file < 0) return false;
  const int32_t size = int32_t(content.size());
  const bool done = FatWrite(file, content.data(), size) == size;
  return FatClose(file) == 0 && done;
}

inline std::string ReadCardFile(const std::string& path) {
  const int file = FatOpen(path, kFatRead);
  if (file < 0) return "cannot open " + path;
  std::string content;
  char part[7000];
  int32_t count;
  while ((count = FatRead(file, part, sizeof part)) > 0) content.append(part, size_t(count));
  return FatClose(file) == 0 && count == 0 ? content : "cannot read " + path;
}

/** Long names where there are some, in the order of the card. */
inline std::vector<std::string> ListCard(const std::string& pattern) {
  std::vector<std::string> names;
  tFindData found;
  for (bool more = FatFindFirst(found, pattern); more; more = FatFindNext(found))
    names.push_back(FoundName(found));
  FatFindClose(found);
  return names;
}

/** A card image in a folder of its own, put into drive A. */
class tFatCard : public testing::Test {
 protected:
  tFatCard() {
    char name[] = "/tmp/fat_card_XXXXXX";
    folder = mkdtemp(name);
    image = folder + "/card.img";
    setenv("MTOOLS_SKIP_CHECK", "1", 1);
  }
  ~tFatCard() override {
    FatAttach(0, nullptr);
    std::filesystem::remove_all(folder);
  }

  /** Runs a shell command with %I for the image and %D for the test's folder; what it says. */
  std::string Run(std::string command, bool mustWork = true) {
    for (auto [mark, text] : {std::pair{"%I", &image}, {"%D", &folder}}) {
      for (size_t at; (at = command.find(mark)) != std::string::npos;)
        command.replace(at, 2, *text);
    }
    const std::string setting = "set -e; export LC_ALL=C.UTF-8 PATH=$PATH:/usr/sbin; exec 2>&1; ";
    FILE* pipe = popen((setting + command).c_str(), "r");
    std::string output;
    for (char part[256]; fgets(part, sizeof part, pipe);) output += part;
    const int result = pclose(pipe);
    if (mustWork) {
      EXPECT_EQ(result, 0) << command << "\n" << output;
    }
    return output;
  }

  void MakeImage(int64_t bytes) {
    std::filesystem::remove(image);
    std::ofstream(image).close();
    std::filesystem::resize_file(image, uintmax_t(bytes));
  }
  tImageDevice& Insert(tVolumeType type = VolumeTypeSdCard) {
    FatAttach(0, nullptr);
    device = std::make_unique<tImageDevice>(image, type);
    FatAttach(0, device.get());
    return *device;
  }
  /** An empty card of this size, formatted as the instrument does. */
  tImageDevice& InsertNew(int64_t bytes) {
    MakeImage(bytes);
    tImageDevice& card = Insert();
    EXPECT_TRUE(FatFormatDrive(0, 0));
    return card;
  }

  std::string folder, image;
  std::unique_ptr<tImageDevice> device;
};
