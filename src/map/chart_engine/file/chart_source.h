#pragma once

#include <algorithm>
#include <cstdint>
#include <span>
#include <vector>

namespace chart {

/** Where the bytes of a chart come from. The engine opens no file itself. */
class tChartSource {
 public:
  virtual ~tChartSource() = default;
  virtual uint32_t Size() const = 0;
  /** Asked only for what lies inside. False when not all of it could be read. */
  [[nodiscard]] virtual bool Read(uint32_t position, std::span<uint8_t> out) = 0;
};

class tMemorySource : public tChartSource {
 public:
  explicit tMemorySource(std::span<const uint8_t> file) : bytes(file.begin(), file.end()) {}
  uint32_t Size() const override { return static_cast<uint32_t>(bytes.size()); }
  bool Read(uint32_t position, std::span<uint8_t> out) override {
    std::copy_n(bytes.begin() + position, out.size(), out.begin());
    return true;
  }

 private:
  std::vector<uint8_t> bytes;
};

}  // namespace chart
