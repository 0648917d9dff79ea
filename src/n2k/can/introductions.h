#pragma once

#include <string>

#include "n2k/can/message.h"

/** What a node tells those who ask who it is and what it can do. */
struct tNodeIdentity {
  std::uint64_t name = 0;
  std::uint16_t productCode = kUnitProductCode;
  std::string model = {};
  std::string softwareVersion = {};
  std::uint64_t serialNumber = 0;
};

/** The fields of a NAME. Of two nodes the one with the lower NAME gets the address. */
struct tNameFields {
  std::uint64_t uniqueNumber = 0;  // the low 21 bits count
  int manufacturer = kMakerCode;
  int deviceInstance = 0;
  int function = 205;
  int deviceClass = 60;
  int systemInstance = 0;

  std::uint64_t ToWire() const;
};

tN2kMessage ProductInformation(const tNodeIdentity& identity);
tN2kMessage TransmitList(std::uint8_t to);
tN2kMessage ReceiveList(std::uint8_t to);
/** "I have no such message." */
tN2kMessage Refusal(std::uint32_t pgn, std::uint8_t to);

/** Whether a group function asks for the address claims of nodes with certain fields in their NAME. */
bool IsNameRequest(const tN2kMessage& message);
/** Nothing when the node is one of them. Else the acknowledgement that says what does not fit. */
std::optional<tN2kMessage> ObjectionTo(const tN2kMessage& nameRequest, std::uint64_t name);
