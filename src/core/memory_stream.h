#pragma once

#include "core/byte_array.h"
#include "core/stream.h"

/** The payload of settings records and messages: at most 4096 bytes written one after the other and
 *  read back from the start. */
class tMemoryStream : public tStream {
 public:
  tMemoryStream() = default;
  /** Ready to read a copy of the bytes, which may be more than can be written. */
  explicit tMemoryStream(std::span<const std::uint8_t> bytes) { Assign(bytes); }

  /** Takes a copy of the bytes instead of what it held; reading starts at the first. */
  void Assign(std::span<const std::uint8_t> bytes);
  /** Everything written. */
  std::span<const std::uint8_t> Bytes() const;

  /** True since the first read past the written bytes. */
  bool Underflow() const { return underflow; }

 protected:
  bool Refill() override;
  bool Flush() override;

 private:
  tByteArray data;
  bool underflow = false;
};
