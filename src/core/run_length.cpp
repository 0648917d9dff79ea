#include "core/run_length.h"

tByteArray EncodeRuns(std::span<const std::uint8_t> bytes, std::size_t limit) {
  tByteArray code;
  bool compare = false;  // never with what stood before a run
  for (std::size_t i = 0; i < bytes.size(); ++i) {
    const bool run = compare && bytes[i] == bytes[i - 1];
    code.push_back(bytes[i]);
    if (run) {
      std::uint8_t more = 0;
      for (; more < 255 && i + 1 < bytes.size() && bytes[i + 1] == bytes[i]; ++i) ++more;
      code.push_back(more);
    }
    compare = !run;
    if (code.size() > limit) return {};
  }
  return code;
}

tByteArray DecodeRuns(std::span<const std::uint8_t> code, std::size_t limit) {
  tByteArray bytes;
  bool compare = false;
  for (std::size_t i = 0; i < code.size(); ++i) {
    const bool run = compare && code[i] == bytes.back();
    bytes.push_back(code[i]);
    if (run && i + 1 < code.size()) bytes.insert(bytes.end(), code[++i], bytes.back());
    compare = !run;
    if (bytes.size() > limit) return {};
  }
  return bytes;
}
