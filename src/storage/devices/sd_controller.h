#pragma once

#include <array>
#include <cstdint>

enum tSdStatus : uint32_t {
  kSdCommandActive = 1 << 0,
  kSdCommandSent = 1 << 1,
  kSdResponseReady = 1 << 2,
  kSdBusyEnded = 1 << 3,
  kSdFifoReady = 1 << 4,  // a word to read, or room for one to write
  kSdTransferActive = 1 << 5,
  kSdTransferFinished = 1 << 6,
  kSdCrcError = 1 << 7,
  kSdTimeout = 1 << 8,
  kSdFifoError = 1 << 9,
  kSdStartBitError = 1 << 10,
};
constexpr uint32_t kSdDataErrors = kSdCrcError | kSdTimeout | kSdFifoError | kSdStartBitError;

/** What the card driver needs of the SD host controller behind the instrument's own card slot. */
class tSdController {
 public:
  enum class tResponse { None, Short, Long };

  virtual ~tSdController() = default;
  virtual void SelectSlot(int slot) = 0;
  /** The card's clock is 75 MHz / (2 x (divider + 1)). */
  virtual void SetDivider(int divider) = 0;
  virtual void SetDataLines(int lines) = 0;  // 1 or 4
  /** Empties the FIFO and clears the status. */
  virtual void Reset() = 0;

  virtual uint32_t Status() = 0;
  virtual void ClearStatus() = 0;
  virtual void Send(uint8_t command, uint32_t argument, tResponse response) = 0;
  /** The first word alone of a short response; most significant word first. */
  virtual std::array<uint32_t, 4> Response() = 0;

  /** What the next command moves. */
  virtual void StartRead(int bytes) = 0;
  virtual void StartWrite(int bytes) = 0;
  virtual uint32_t ReadFifo() = 0;
  virtual void WriteFifo(uint32_t word) = 0;

  virtual void Pause(int microseconds) = 0;
};
