#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>

#include "core/ref.h"
#include "services/pclink/block_stream.h"
#include "services/pclink/pc_frame.h"

/** A PC on a serial port: it reads and sets the unit's serial number, brings and takes the user's
 *  data, and sends software. That is checked and shown like on a real unit, but nothing is
 *  programmed.
 *
 *  Open until it is closed; meanwhile the port belongs to it (HasPort). Bytes come as interrupts,
 *  the rest runs on the EventGenerator task. */
class tPcLink {
 public:
  static constexpr int kBaud = 115200;

  /** Takes the port from whoever has it. */
  void Open(int port, int baud = kBaud);
  void Close();
  /** Others neither open nor write to the port then. */
  bool HasPort(int which) const;

  std::uint64_t SerialNumber() const;
  /** Kept for good. */
  void SetSerialNumber(std::uint64_t number);

  /** For the page that shows a transfer. */
  struct tProgress {
    enum tWhat { Nothing, UserData, Image, Blocks } receiving = Nothing;
    int bytesExpected = 0;
    int bytesReceived = 0;
    int blocksExpected = 0;
    int blocksReceived = 0;
    int bytesBuffered = 0;  // of blocks, out of tBlockStream::kRoom
    /** How the last one ended. */
    bool succeeded = false;
    bool isWrongProduct = false;
    std::uint8_t kind = 0;  // of what the PC sent last, and for which product
    std::uint8_t product = 0;
    int storingPercent = 0;  // of user data that came
    int loadingPercent = 0;  // of user data that was asked for
    bool isPinged = false;
  };
  tProgress Progress() const;

  /** In the interrupt of the port. */
  void Receive(std::span<const std::uint8_t> bytes);
  /** Works on what has come. Several times a second. */
  void Serve();
  bool HasWork() const;

 private:
  enum class tMode { Listening, Line, NewRate, Payload, Blocks };

  void ReceiveByte(std::uint8_t byte);
  void OnLineByte(char byte);
  void OnRateByte(std::uint8_t byte);
  void OnHeader(const tPcHeader& header);
  void BeginPayload(tProgress::tWhat what, std::uint32_t length);
  void BeginBlocks(const tPcHeader& header);
  /** Software for another product is refused, and the page says so. */
  bool IsForThisUnit(const tPcHeader& header);

  void StoreSerialNumber();
  void ShowTransfer();
  void TakePayload();
  void TakeBlocks();
  void AskForBlock();
  void GiveUp();
  void End(bool succeeded);
  void SendUserData();
  void StoreUserData(const tRefArray<std::uint8_t>& file);
  void Send(std::span<const std::uint8_t> bytes) const;
  void SetRate(int baud) const;
  void Note(const std::function<void(tProgress&)>& change);

  // What the interrupt changes too is guarded by the kernel lock.

  int port = -1;
  std::uint64_t serialNumber = 0;
  bool isNumberToStore = false;

  tMode mode = tMode::Listening;
  std::int64_t lastByteMs = 0;
  std::array<std::uint8_t, tPcHeader::kSize> window{};  // the last bytes, the newest at the end
  std::string line;
  tByteArray rate;

  tRefArray<std::uint8_t> payload;
  std::unique_ptr<tBlockStream> blocks;
  std::uint8_t blockCommand = 0;
  std::int64_t nextAskMs = 0;
  int asks = 0;
  bool showsTransfer = false;  // software comes, or was refused
  bool userDataWanted = false;
  tProgress progress;
};

tPcLink& PcLink();

/** Before the tasks start. A unit that is started for the test of its display listens for a PC. */
void StartPcLink();
