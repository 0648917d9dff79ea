#pragma once

#include <functional>
#include <memory>

#include "host/can_line.h"

/** The CAN controller behind the NMEA 2000 plug. Without an adapter it sends into the void, so that
 *  the network stack runs all the same. The interface stands in the ".ini" file, and may be plugged in
 *  later or again:
 *
 *      [CAN]
 *      Interface=can0
 */
class tCanDriver {
 public:
  /** False when the ".ini" file names no interface. */
  static bool Open();
  static void Close();
  /** False when the adapter did not take the frame. An empty frame is counted, but not sent. */
  static bool Write(const tCanFrame& frame);
  /** The next frame that passes the filter; false when there is none. */
  static bool Read(tCanFrame& frame);

  /** Frames of one kind of identifier pass when (id & mask) == (code & mask). */
  static void SetAcceptCode(bool extended, std::uint32_t code);
  static void SetAcceptMask(bool extended, std::uint32_t mask);

  /** A frame has left by another way than this plug. */
  static void CountSent();
  static int FramesSent();
  static int FramesReceived();

  /** Puts another bus behind the plug than the ".ini" file's: for tests and the test bench. */
  using tLineSource = std::function<std::unique_ptr<host::CanLine>()>;
  static void SetLineSource(tLineSource source);
};
