#include "graphics/ink_mask.h"

#include "core/kernel_lock.h"

namespace {

/** In steps: for a figure as large as the screen, the PC takes milliseconds to find the memory. */
void Grow(std::vector<float>& zeros, std::size_t size) {
  constexpr std::size_t kStep = 16 * 1024;
  if (size > zeros.capacity()) {
    zeros.clear();
    zeros.reserve(2 * size);
  }
  while (zeros.size() < size) {
    zeros.resize(std::min(size, zeros.size() + kStep));
    KernelSafePoint();
  }
}

}  // namespace

void tInkMask::Begin(const tRect& newRegion) {
  region = newRegion;
  if (region.IsEmpty()) region = {0, 0, -1, -1};
  columns = region.Width() + 2;
  wordsPerRow = (columns + 63) / 64;
  firstRow = region.Height();
  lastRow = -1;
  Grow(area, static_cast<std::size_t>(columns) * region.Height());
  touched.resize(static_cast<std::size_t>(wordsPerRow) * region.Height());
}

void tInkMask::AddEdge(double x1, double y1, double x2, double y2) {
  const double turn = y1 < y2 ? 1 : -1;
  if (y1 > y2) {
    std::swap(x1, x2);
    std::swap(y1, y2);
  }
  x1 -= region.left;
  x2 -= region.left;
  y1 -= region.top;
  y2 -= region.top;
  const double top = std::max(y1, 0.0);
  const double bottom = std::min(y2, static_cast<double>(region.Height()));
  if (!(top < bottom)) return;

  const double slope = (x2 - x1) / (y2 - y1);
  const int first = static_cast<int>(top);
  const int last = std::min(static_cast<int>(std::ceil(bottom)), region.Height()) - 1;
  for (int row = first; row <= last; ++row) {
    const double from = std::max(top, static_cast<double>(row));
    const double to = std::min(bottom, row + 1.0);
    AddToRow(row, x1 + (from - y1) * slope, x1 + (to - y1) * slope, (to - from) * turn);
  }
  firstRow = std::min(firstRow, first);
  lastRow = std::max(lastRow, last);
}

/** A piece of an edge within one row: it covers `height` of all that lies to its right, and of the
 *  pixels that it crosses what their part of it leaves over. */
void tInkMask::AddToRow(int row, double x1, double x2, double height) {
  float* areas = &area[static_cast<std::size_t>(row) * columns];
  std::uint64_t* marks = &touched[static_cast<std::size_t>(row) * wordsPerRow];
  const auto add = [&](int column, double amount) {
    areas[column] += static_cast<float>(amount);
    marks[column / 64] |= std::uint64_t{1} << (column % 64);
  };

  double left = std::min(x1, x2);
  double right = std::max(x1, x2);
  const double width = region.Width();
  if (left >= width) return;
  if (right > width) {
    height *= (width - left) / (right - left);
    right = width;
  }
  if (right <= 0) {
    add(0, height);
    return;
  }
  if (left < 0) {
    const double outside = height * -left / (right - left);
    add(0, outside);
    height -= outside;
    left = 0;
  }

  const int first = static_cast<int>(left);
  const int last = static_cast<int>(right);
  if (first == last) {
    const double uncovered = (left + right) / 2 - first;
    add(first, height * (1 - uncovered));
    add(first + 1, height * uncovered);
    return;
  }
  // Height gained from the left end up to x, and the mean of it over each pixel crossed.
  const double perPixel = height / (right - left);
  double before = 0;
  for (int column = first; column <= last; ++column) {
    const double from = std::max(left, static_cast<double>(column));
    const double to = std::min(right, column + 1.0);
    const double gained = perPixel * (to - from);
    const double reached = (from - left) * perPixel;
    const double cover =
        reached * (to - from) + gained * (to - from) / 2 + (column + 1 - to) * height;
    add(column, cover - before);
    before = cover;
  }
  add(last + 1, height - before);
}
