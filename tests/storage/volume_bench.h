#pragma once

#include <algorithm>

#include "fat_card.h"
#include "kernel/start.h"
#include "storage/file_reader.h"
#include "storage/file_writer.h"
#include "storage/volume_manager.h"

/** The unit's drives in a folder of their own. Its memory card is the file `image`: it is in the
 *  slot as long as the file is there. */
class tVolumeBench : public tFatCard {
 protected:
  tVolumeBench() {
    // The drives stay for the whole program, and their folder with them.
    static const std::string unit = [] {
      char name[] = "/tmp/volumes_XXXXXX";
      const std::string made = mkdtemp(name);
      SetProgramPath(made + "/unit");
      std::ofstream(HostFiles().settings) << "[DRIVES]\nC=" << made << "/stick\n";
      std::atexit([] { std::filesystem::remove_all(HostFiles().folder); });
      return made;
    }();
    image = unit + "/card.img";
  }
  ~tVolumeBench() override { PullCard(); }

  static void Check() { VolumeManager().MediaCheck(); }
  void InsertCard(const std::string& mkfs = "-F 16 -n RARADI", int megabytes = 16) {
    PullCard();
    MakeImage(int64_t(megabytes) << 20);
    if (!mkfs.empty()) Run("mkfs.fat " + mkfs + " %I");
  }
  void PullCard() {
    std::filesystem::remove(image);
    Check();
  }

  static const tVolume& Drive(int drive) { return *VolumeManager().Volume(drive); }
  static std::vector<std::string> Names(int drive) {
    std::vector<std::string> names;
    for (const auto& [id, file] : Drive(drive).Files()) names.push_back(file.name.ToUtf8());
    std::sort(names.begin(), names.end());
    return names;
  }
  static int32_t IdOf(const char* name) { return tFileReader::FindFileId(0, name); }

  static bool Write(tFileWriter& writer, const std::string& bytes) {
    writer.WriteBytes({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    return !writer.HasFailed();
  }
  static std::string Read(tFileReader& reader, int bytes) {
    std::string text(size_t(bytes), '?');
    reader.ReadBytes({reinterpret_cast<uint8_t*>(text.data()), text.size()});
    return text;
  }
  static std::string Content(int32_t fileId, bool cacheable = true) {
    tFileReader reader;
    if (!reader.Open(fileId, cacheable)) return "cannot open";
    const std::string text = Read(reader, reader.Size());
    return reader.IsClosed() ? "cannot read" : text;
  }
  static int32_t MakeFile(const char* name, const std::string& content, int drive = 0) {
    tFileWriter writer;
    EXPECT_EQ(writer.Create(drive, {.name = name}), tVolumeResult::Done) << name;
    EXPECT_TRUE(Write(writer, content) && writer.Close()) << name;
    return writer.FileId();
  }
};
