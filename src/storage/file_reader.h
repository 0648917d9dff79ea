#pragma once

#include <cstdint>

#include "core/ref.h"
#include "core/stream.h"

class tString;
class tVolume;

/** Reads a file as a stream. Behind its end come zeros:
 *
 *      tFileReader reader;
 *      if (!reader.Open(info.fileId)) ...
 *      reader.Seek(header.start);
 *      reader.ReadInt32(count)...;
 *      if (reader.IsClosed()) ...  // it could not be read to here: the card is damaged or gone
 *
 *  One task uses a reader. */
class tFileReader : public tStream {
 public:
  tFileReader() { readPastEnd = true; }
  ~tFileReader() override { Close(); }

  /** What is read again and again, such as maps, is kept in memory when `cacheable`. */
  bool Open(int32_t fileId, bool cacheable = true);
  /** The first file of the drive whose name is exactly this. */
  bool OpenByName(int volume, const tString& name, bool cacheable = true);
  /** tFileInfo::kNoFile when there is none. */
  static int32_t FindFileId(int volume, const tString& name);
  /** A file opened with FatOpen, which the reader closes. Stays closed when that had failed. */
  void OpenFatHandle(int handle);
  void OpenMemory(const tRefArray<uint8_t>& bytes, int32_t length);
  void Close();

  bool IsClosed() const { return source == tSource::None; }
  /** When it was opened. */
  int32_t Size() const { return size; }
  int32_t Position() const { return static_cast<int32_t>(bufferStart) + readPos; }
  void Seek(int32_t position);
  /** A tVolumeType, or -1. */
  int GetVolumeType() const;

 protected:
  bool Refill() override;
  bool Flush() override { return false; }

 private:
  enum class tSource { None, File, CachedFile, FatHandle, Memory };
  struct tPiece {
    tRefArray<uint8_t> bytes;
    int64_t start;  // in the file
    int32_t length;
  };
  /** The piece of the file around a position; without bytes when it can't be read. */
  tPiece Fetch(int32_t position);
  bool ReadSource(int32_t offset, std::span<uint8_t> out);
  void Use(tPiece piece);
  void Release();

  tSource source = tSource::None;
  tVolume* volume = nullptr;
  int32_t fileId = 0;
  int fatHandle = -1;
  tRefArray<uint8_t> memory;
  int32_t size = 0;

  tRefArray<uint8_t> held;  // what the stream reads from
  int64_t bufferStart = 0;  // its place in the file
};
