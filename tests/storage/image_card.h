#pragma once

#include <array>
#include <string>

#include "host/file.h"
#include "storage/devices/card_registers.h"
#include "storage/devices/spi_wire.h"

/** A memory card made of an image file, as it answers on the wires. A missing file is an empty slot,
 *  and an exchanged one another card: it has to be started anew and bears another serial number. */
class tImageCard : public tSpiWire {
 public:
  explicit tImageCard(std::string path) : path(std::move(path)) {}

  bool Open() override { return true; }
  uint8_t Exchange(uint8_t out) override;
  void Idle(int cycles) override;
  void Send(const uint8_t* data, size_t count) override;
  void Receive(uint8_t* out, size_t count) override;

 private:
  static constexpr size_t kLongestBlock = 2048;
  enum class tState { Command, DataStart, Data };

  void CheckSlot();
  void OpenCard(const host::tFileStatus& status);
  void TakeCommand();
  void Run(uint8_t command, uint32_t argument);
  void RunWhenReady(uint8_t command, uint32_t argument);
  void Answer(std::initializer_list<uint8_t> bytes);
  void AnswerBlock(const uint8_t* data, size_t count);
  void TakeBlock();

  const std::string path;
  host::tFile file;
  host::tFileStatus known;
  bool readOnly = false;
  uint32_t insertions = 0;

  tCardRegister csd{}, cid{};
  int64_t capacity = 0;  // bytes, as the CSD tells them
  bool isReady = false;
  int startRounds = 0;  // until the card is through with its power-up
  uint32_t blockLength = 512;
  bool writeFailed = false;

  tState state = tState::Command;
  std::array<uint8_t, kLongestBlock + 2> incoming;
  size_t received = 0;
  int64_t writeAddress = 0;
  std::array<uint8_t, kLongestBlock + 8> answer;  // what goes out next, from `sent` on
  size_t answerLength = 0;
  size_t sent = 0;
};
