#include "n2k/can/address_claim.h"

#include "userdata/n2k_name.h"

namespace {

constexpr int kListenMs = 260;
constexpr int kDefenceMs = 1000;

}  // namespace

void tAddressClaim::Begin(std::uint8_t preferred) {
  random = static_cast<std::uint32_t>(tN2kName::FromWire(node.name).UniqueNumber());
  MoveTo(preferred);
  SendAfter(RandomDelayMs());
}

void tAddressClaim::MoveTo(std::uint8_t address) {
  node.address = firstTried = address;
  node.isSettled = false;
  SendAfter(0);
}

void tAddressClaim::OnRival(std::uint64_t name) {
  const bool hasClaimed = state == tState::Listening || node.MaySend();
  if (!hasClaimed) return;
  if (node.name < name) return SendAfter(0);
  TryNextAddress();
}

void tAddressClaim::OnRequest() {
  if (state == tState::Listening) SendClaim();
  if (state == tState::Done) SendAfter(node.address == kNullAddress ? RandomDelayMs() : 0);
}

void tAddressClaim::OnDouble() {
  if (node.nowMs < nextDefenceMs) return;
  nextDefenceMs = node.nowMs + kDefenceMs;
  OnRequest();
}

void tAddressClaim::TryNextAddress() {
  node.address = static_cast<std::uint8_t>((node.address + 1) % (kLastAddress + 1));
  node.isSettled = node.address == firstTried;
  if (node.isSettled) node.address = kNullAddress;
  SendAfter(node.isSettled ? RandomDelayMs() : 0);
}

void tAddressClaim::Step() {
  if (state == tState::Done || node.nowMs < dueMs) return;
  if (state == tState::Listening) {
    node.isSettled = true;
    firstTried = node.address;
    state = tState::Done;
    return;
  }
  if (!SendClaim()) {
    node.isSettled = node.address == kNullAddress;
    return SendAfter(RandomDelayMs());
  }
  state = node.isSettled ? tState::Done : tState::Listening;
  dueMs = node.nowMs + kListenMs;
}

bool tAddressClaim::SendClaim() const {
  return node.Write({kAddressClaimPgn}, tN2kMessage().Put<std::uint64_t>(node.name).Bytes());
}

void tAddressClaim::SendAfter(int ms) {
  state = tState::ToSend;
  dueMs = node.nowMs + ms;
}

/** 0 to 140 ms. */
int tAddressClaim::RandomDelayMs() {
  random = random * 1103515245 + 12345;
  return static_cast<int>((random >> 16 & 0xFF) * 15 >> 8) * 10;
}
