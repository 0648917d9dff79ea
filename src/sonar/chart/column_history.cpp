#include "sonar/chart/column_history.h"

#include <algorithm>

#include "core/geo/rounding.h"

int tSonarColumn::SampleAt(float feet) const {
  return RoundToInt32(std::clamp((feet - span.upper) / span.Height(), 0.0F, 1.0F) * kPingSamples);
}

void tColumnHistory::Append(const tSonarColumn& column) {
  if (columns.size() == kColumns) columns.pop_front();
  columns.push_back(column);
  ++newest;
  DropLostMarks();
}

void tColumnHistory::Prepend(const tSonarColumn& column) {
  if (columns.size() == kColumns) {
    columns.pop_back();
    --newest;
  }
  columns.push_front(column);
  ++revision;
  DropLostMarks();
}

void tColumnHistory::Clear() {
  columns.clear();
  ++revision;
  DropLostMarks();
}

const tSonarColumn* tColumnHistory::At(tColumnNumber number) const {
  const tColumnNumber index = std::ssize(columns) - 1 - (newest - number);
  return index >= 0 && index < std::ssize(columns) ? &columns[index] : nullptr;
}

void tColumnHistory::AddFish(float depth, int sizeClass) {
  if (fish.size() == kMostFish) fish.pop_front();
  fish.push_back({newest, depth, sizeClass});
}

void tColumnHistory::DropLostMarks() {
  const auto isLost = [&](const auto& mark) { return !At(mark.column); };
  std::erase_if(fish, isLost);
  std::erase_if(waypoints, isLost);
}
