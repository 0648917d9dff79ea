#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

/** One frame of the CAN bus. */
struct tCanFrame {
  enum tFlag : std::uint8_t { Remote = 0x01, Standard = 0x02, Extended = 0x04, Error = 0x20 };
  std::uint8_t flags = 0;
  /** 11 bits, or 29 with the Extended flag. */
  std::uint32_t id = 0;
  std::uint8_t length = 0;
  std::array<std::uint8_t, 8> data{};
  /** When it was received: the low bits of a millisecond clock. */
  std::uint16_t time = 0;
  bool operator==(const tCanFrame&) const = default;
};

namespace host {

/** A plug on a CAN bus. No call waits. */
class CanLine {
 public:
  virtual ~CanLine() = default;
  /** False when nothing has arrived. */
  virtual bool Read(tCanFrame& frame) = 0;
  /** False when the frame was not taken: the buffer is full or the bus is off. */
  virtual bool Write(const tCanFrame& frame) = 0;
  /** The adapter has been pulled out: only opening it again helps. */
  virtual bool IsGone() const { return false; }
};

/** A network interface of the PC such as "can0", which the PC's owner has set to 250 kbit/s and
 *  started. Null when there is none of that name. */
std::unique_ptr<CanLine> OpenCanLine(const std::string& interface);

}  // namespace host
