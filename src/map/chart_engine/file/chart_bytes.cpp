#include "map/chart_engine/file/chart_bytes.h"

#include "core/kernel_lock.h"

namespace chart {

tChartBytes::tChartBytes(std::unique_ptr<tChartSource> from)
    : source(std::move(from)), fileSize(source->Size()), byNumber(fileSize / kPageSize + 1) {}

std::shared_ptr<const tChartBytes::tPage> tChartBytes::Page(uint32_t number) {
  KernelSafePoint();
  std::shared_ptr<tPage>& page = byNumber[number];
  if (!page) {
    const uint32_t start = number * kPageSize;
    std::vector<uint8_t> bytes(std::min(kPageSize, fileSize - start));
    if (!source->Read(start, bytes)) return nullptr;
    page = std::make_shared<tPage>(tPage{number, 0, std::move(bytes)});
    if (kept.size() < kPagesKept) {
      kept.push_back(page.get());
    } else {
      tPage*& oldest = *std::ranges::min_element(kept, {}, &tPage::lastUse);
      byNumber[oldest->number].reset();
      oldest = page.get();
    }
  }
  page->lastUse = ++uses;
  return page;
}

void tCursor::Fail() {
  failed = true;
  stopPosition = Position();
  next = stop = nullptr;
}

tCursor& tCursor::Seek(uint64_t position) {
  if (failed || position > bytes->Size()) {
    Fail();
  } else if (stop && position <= stopPosition && stopPosition - position <= page->bytes.size()) {
    next = stop - (stopPosition - position);
  } else {
    next = stop = nullptr;
    stopPosition = static_cast<uint32_t>(position);
  }
  return *this;
}

bool tCursor::Refill() {
  const uint32_t inFile = bytes->base + stopPosition;
  if (failed || stopPosition >= bytes->Size() ||
      !(page = bytes->Page(inFile / tChartBytes::kPageSize))) {
    Fail();
    return false;
  }
  next = page->bytes.data() + inFile % tChartBytes::kPageSize;
  stop = page->bytes.data() + page->bytes.size();
  stopPosition += static_cast<uint32_t>(stop - next);
  return true;
}

uint32_t tCursor::UnsignedByBytes(int width) {
  uint32_t value = 0;
  for (int i = 0; i < width; ++i) value |= uint32_t{U8()} << 8 * i;
  return failed ? 0 : value;
}

void tCursor::Read(std::span<uint8_t> out) {
  while (!out.empty() && (next != stop || Refill())) {
    const size_t count = std::min<size_t>(out.size(), stop - next);
    std::copy_n(next, count, out.begin());
    next += count;
    out = out.subspan(count);
  }
  std::ranges::fill(out, 0);
}

std::string tCursor::Text(size_t longest) {
  std::string text;
  for (uint8_t letter; text.size() < longest && (letter = U8()) != 0;) text += char(letter);
  return text;
}

}  // namespace chart
