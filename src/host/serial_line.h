#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <string>

namespace host {

/** One serial line: 8 data bits, no parity, 1 stop bit, no flow control, any rate. No call waits.
 */
class SerialLine {
 public:
  virtual ~SerialLine() = default;
  /** Bytes taken or given, 0 when there is nothing to read or no room to write. Nothing when the
   *  device is gone: then only opening it again helps. */
  virtual std::optional<int> Read(std::span<std::uint8_t> to) = 0;
  virtual std::optional<int> Write(std::span<const std::uint8_t> from) = 0;
  /** True when every byte written is on the wire. */
  virtual bool IsDrained() = 0;
  /** Takes effect at once, also for bytes that are not drained yet. */
  virtual void SetRate(int baud) = 0;
};

/** Null when the device cannot be opened. Ending the line drops what is not on the wire yet. */
std::unique_ptr<SerialLine> OpenSerialLine(const std::string& device);

}  // namespace host
