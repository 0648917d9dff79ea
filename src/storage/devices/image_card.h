#pragma once

#include <string>
#include <vector>

#include "host/file.h"
#include "storage/devices/card_registers.h"
#include "storage/devices/spi_wire.h"

/** A memory card made of an image file of the PC, as it answers on the wires. A missing file is an
 *  empty slot. A file that was exchanged or written by somebody else is another card: it has to be
 *  started anew and bears another serial number. */
class tImageCard : public tSpiWire {
 public:
  explicit tImageCard(std::string path) : path(std::move(path)) {}

  bool Open() override { return true; }
  uint8_t Exchange(uint8_t out) override;
  void Idle(int cycles) override;
  void Send(const uint8_t* data, size_t count) override;
  void Receive(uint8_t* out, size_t count) override;

 private:
  enum class tState { Command, DataStart, Data };

  void CheckSlot();
  void OpenCard(const host::tFileStatus& status);
  void Run(uint8_t command, uint32_t argument);
  void RunWhenReady(uint8_t command, uint32_t argument);
  void Answer(std::initializer_list<uint8_t> bytes);
  void AnswerBlock(const uint8_t* data, size_t count);
  void Store();

  const std::string path;
  host::tFile file;
  host::tFileStatus known;  // when the slot was last looked at
  bool writtenSince = false;
  bool readOnly = false;
  uint32_t insertions = 0;

  tCardRegister csd{}, cid{};
  bool isReady = false;
  int startRounds = 0;  // until the card is through with its power-up
  uint32_t blockLength = 512;
  bool writeFailed = false;

  tState state = tState::Command;
  std::vector<uint8_t> incoming;
  int64_t writeAddress = 0;
  std::vector<uint8_t> answer;  // what goes out next, from `sent` on
  size_t sent = 0;
};
