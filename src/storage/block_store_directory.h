#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <vector>

/** What the block store writes of itself: its label, its files and which blocks are theirs. */
struct tBlockStoreDirectory {
  static constexpr int kBlockSize = 8192;
  static constexpr int kCopies = 2;  // one after the other, block by block in turn
  static constexpr size_t kNameLength = 30;

  struct tFile {
    std::string name;  // texts are 8-bit, of at most kNameLength characters
    int32_t size = 0;
    int16_t attributes = 0;
    int16_t type = 0;
    int32_t time = 0;
    std::vector<uint16_t> blocks;  // none: the place is free

    bool IsFree() const { return blocks.empty(); }
  };

  std::string label;
  std::vector<tFile> files;
  int blockCount = 0;  // of the medium

  /** Bytes of the image. */
  int Length() const;
  /** Blocks of one copy; files lie behind both. */
  int Blocks() const { return (Length() - 1) / kBlockSize + 1; }
  int FirstDataBlock() const { return kCopies * Blocks(); }
  /** The format has no room for larger media. */
  bool IsPossible() const;

  /** Whole blocks. */
  std::vector<uint8_t> Write() const;
  /** How many blocks a copy takes that begins with this one; nothing when none does. */
  static std::optional<int> BlocksOf(std::span<const uint8_t> firstBlock, int blockCount);
  /** Nothing when the image is damaged. What the files say of their blocks is made consistent. */
  static std::optional<tBlockStoreDirectory> Read(std::span<const uint8_t> image, int blockCount);
};
