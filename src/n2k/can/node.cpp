#include "n2k/can/node.h"

#include <algorithm>

bool tCanNode::Write(tN2kHeader header, tBytes data) const {
  header.source = address;
  data = Head(data, kFrameBytes);
  tCanFrame frame{.flags = tCanFrame::Extended,
                  .id = header.Identifier(),
                  .length = static_cast<std::uint8_t>(data.size())};
  std::ranges::copy(data, frame.data.begin());
  return line->Write(frame);
}

bool tCanNode::WritePiece(const tN2kHeader& header, int counter, tBytes data) const {
  std::array<std::uint8_t, kFrameBytes> frame;
  frame.fill(0xFF);
  frame[0] = static_cast<std::uint8_t>(counter);
  std::ranges::copy(Head(data, kFrameBytes - 1), frame.begin() + 1);
  return Write(header, frame);
}
