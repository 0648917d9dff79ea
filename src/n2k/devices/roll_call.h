#pragma once

#include <bitset>

#include "n2k/can/stack.h"
#include "n2k/devices/address_poll_list.h"
#include "n2k/devices/bus_data.h"

struct tProduct;

/** Finds out who is on the network: asks for address claims and product information, and keeps the
 *  device list by the answers. Guarded by BusData(). */
class tRollCall {
 public:
  explicit tRollCall(tN2kStack& stack) : stack(stack) {}

  /** The devices that were there last time are expected at their old addresses. */
  void Resume(tBusData& bus);

  void OnClaim(const tN2kMessage& claim, tBusData& bus);
  /** Any other message. A sender that is not known is asked who it is. */
  void OnHeard(std::uint8_t address, tBusData& bus);
  void OnProductInformation(const tN2kMessage& message, tBusData& bus);
  void OnMakersInformation(const tN2kMessage& message, tBusData& bus);

  void AskForClaim(std::uint8_t address);
  void AskForProduct(std::uint8_t address) { products.Add(address); }
  /** Now and then: some devices tell their readings long before they answer. */
  void AskUnknown(const tBusData& bus);

  // Each of these sends the next question, if there is one.
  void SendClaimRequest();
  void SendProductRequest();
  /** Everybody has told what it is, or has been asked often enough. */
  bool IsComplete() const { return isComplete; }
  /** One of the devices remembers the boat's layout. */
  bool HasLayoutKeeper() const { return hasLayoutKeeper; }

 private:
  void Identify(tN2kDevice& device, const tProduct* product, const tString& model, tBusData& bus);

  tN2kStack& stack;
  std::vector<std::uint8_t> claims;  // to ask for
  /** On this beat: its claim is no sign that it was off. */
  std::uint8_t asked = kNullAddress;
  tAddressPollList products;
  std::bitset<256> identified;  // by address, in this round of questions
  bool isComplete = false;
  bool hasLayoutKeeper = false;
};
