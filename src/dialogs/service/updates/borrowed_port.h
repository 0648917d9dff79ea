#pragma once

#include <atomic>
#include <cstdint>
#include <memory>

/** A serial port that is taken away from its daily work, and goes back to it when this ends. */
class tBorrowedPort {
 public:
  static constexpr int kReceiverPort = 0;
  /** The plug on which other units and PCs are. */
  static constexpr int kLinkPort = 1;

  /** Null while somebody else has borrowed one. */
  static std::unique_ptr<tBorrowedPort> Borrow(int port, int baud);
  ~tBorrowedPort();

  /** The last byte that has come since this was asked; 0 for none. */
  std::uint8_t TakeReply() { return lastReply.exchange(0); }

 private:
  tBorrowedPort(int port, int baud);

  const int port;
  std::atomic<std::uint8_t> lastReply = 0;
};
