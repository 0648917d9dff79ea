#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>

namespace host {

/** Whole Ethernet frames on one of the PC's own interfaces. No call waits. */
class EthernetLine {
 public:
  virtual ~EthernetLine() = default;
  /** The next frame, cut to the room there is; its bytes, 0 when none waits. */
  virtual int Receive(std::span<std::uint8_t> frame) = 0;
  virtual bool Send(std::span<const std::uint8_t> frame) = 0;
};

/** The interface that the PC lists first; empty when the program may not capture on any. */
std::string FirstEthernetInterface();

/** Null when it cannot be opened; then `error` says why. */
std::unique_ptr<EthernetLine> OpenEthernetLine(const std::string& interface, std::string& error);

}  // namespace host
