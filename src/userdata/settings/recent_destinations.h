#pragma once

#include <vector>

#include "core/geo/mercator.h"
#include "core/settings_record.h"

struct tRecentFind {
  tString name;
  tMercatorPoint position;

  bool operator==(const tRecentFind&) const = default;
  void Fields(auto& record) { record.Text(name).Int32(position.y, position.x); }
};

/** The places that the user went to last, the newest first. */
struct tRecentDestinations {
  static constexpr int kMost = 20;
  std::vector<tRecentFind> finds;

  void Add(const tRecentFind& find);
  void Remove(const tRecentFind& find);
  /** Keeps its place in the list. False when `old` is not there. */
  bool Replace(const tRecentFind& old, const tRecentFind& changed);

  void Fields(auto& record) {
    int count = std::min(static_cast<int>(finds.size()), kMost);
    record.Int16(count);
    finds.resize(static_cast<std::size_t>(std::clamp(count, 0, kMost)));
    for (tRecentFind& find : finds) find.Fields(record);
  }
};
inline constexpr tSettingsRecord<tRecentDestinations> kRecentDestinations{
    .number = 102, .whenMissing = tSettingsRecord<tRecentDestinations>::Leave};
