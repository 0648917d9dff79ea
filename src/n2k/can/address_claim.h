#pragma once

#include "n2k/can/node.h"

/** Finds a node its address and defends it, as ISO 11783-5 has it: an address is the node's when
 *  nobody with a lower NAME has objected for a quarter of a second. Who loses tries the next one; who
 *  has lost them all says so from the null address and sends nothing else. */
class tAddressClaim {
 public:
  explicit tAddressClaim(tCanNode& node) : node(node) {}

  /** After a short wait of a length that differs from node to node. */
  void Begin(std::uint8_t preferred);
  /** At once, because somebody has commanded it. */
  void MoveTo(std::uint8_t address);
  /** Somebody else claims the node's address. */
  void OnRival(std::uint64_t name);
  /** Somebody wants to know who is there. */
  void OnRequest();
  /** Somebody else speaks from the node's address. He is told so once a second at most. */
  void OnDouble();
  void Step();

  bool IsBusy() const { return state != tState::Done; }

 private:
  enum class tState { ToSend, Listening, Done };

  bool SendClaim() const;
  void SendAfter(int ms);
  int RandomDelayMs();
  void TryNextAddress();

  tCanNode& node;
  tState state = tState::Done;
  std::int64_t dueMs = 0;
  std::int64_t nextDefenceMs = 0;
  std::uint8_t firstTried = 0;
  std::uint32_t random = 0;
};
