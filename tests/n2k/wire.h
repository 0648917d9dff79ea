#pragma once

#include <deque>
#include <functional>
#include <list>
#include <vector>

#include "n2k/can/stack.h"

/** A CAN bus with any number of stacks on it, and a time of its own. */
class tWire {
 public:
  struct tNode : host::CanLine {
    explicit tNode(tWire& wire) : wire(wire) {}
    bool Read(tCanFrame& frame) override {
      if (waiting.empty()) return false;
      frame = waiting.front();
      waiting.pop_front();
      return true;
    }
    bool Write(const tCanFrame& frame) override {
      if (isPulledOut || framesUntilRefusal-- == 0) return false;
      wire.Put(frame, this);
      return true;
    }

    tWire& wire;
    tN2kStack stack;
    std::deque<tCanFrame> waiting;
    std::vector<tN2kMessage> heard;  // but address claims
    int framesUntilRefusal = -1;
    bool isPulledOut = false;
  };

  tNode& Add(std::uint64_t name, std::uint8_t address, const char* model = "Model") {
    tNode& node = nodes.emplace_back(*this);
    node.stack.Open(node, {.name = name, .model = model}, address, nowMs);
    return node;
  }
  /** A frame of somebody who has no stack here. */
  void Inject(const tN2kHeader& header, std::vector<std::uint8_t> data) {
    tCanFrame frame{tCanFrame::Extended, header.Identifier(),
                    static_cast<std::uint8_t>(data.size())};
    std::ranges::copy(data, frame.data.begin());
    for (tNode& node : nodes) node.waiting.push_back(frame);
  }
  void Run(int ms) {
    for (const std::int64_t end = nowMs + ms; nowMs < end; nowMs += 5) {
      for (tNode& node : nodes) {
        node.stack.Poll(nowMs, [&](const tN2kMessage& message) {
          if (message.pgn != kAddressClaimPgn) node.heard.push_back(message);
        });
      }
    }
  }

  std::vector<tCanFrame> sent;
  std::function<bool(const tCanFrame&)> isLost = [](auto&) { return false; };

 private:
  void Put(const tCanFrame& frame, const tNode* from) {
    sent.push_back(frame);
    if (isLost(frame)) return;
    for (tNode& node : nodes) {
      if (&node != from) node.waiting.push_back(frame);
    }
  }

  std::list<tNode> nodes;
  std::int64_t nowMs = 1000;
};

inline std::vector<std::uint8_t> BytesOf(const tN2kMessage& message) {
  return {message.Bytes().begin(), message.Bytes().end()};
}

inline tN2kMessage Counting(const tN2kHeader& header, int size) {
  tN2kMessage message(header);
  for (int i = 0; i < size; ++i) message.Byte(i * 7 + size);
  return message;
}
