#include "instruments/overlays/overlay_set.h"

#include <algorithm>

#include "core/settings_record.h"
#include "graphics/screen_options.h"
#include "instruments/overlays/overlay_slots.h"
#include "instruments/overlays/scale_units.h"
#include "n2k/data/data_types.h"
#include "ui/toolkit/page_layout_settings.h"
#include "userdata/settings_table.h"

namespace {

using enum tOverlaySize;

static_assert(kOverlaySlots <= tSettingsTable::kSubRecords, "each slot is kept in a sub-record");

struct tFirstBox {
  std::vector<int> slots;
  int dataType;
  tOverlaySize size;
  std::uint16_t flags = 0;
  bool onIce = true;
};

std::vector<tOverlay> FirstBoxes(int slot, bool isIceLayout) {
  constexpr std::uint16_t kCaption = tOverlay::kShowCaption;
  const tFirstBox boxes[] = {
      {{5}, kSpeedData, Large, kCaption},
      {{6}, kTrackData, Small, kCaption},
      {{6}, kDistanceData, Small, kCaption},
      {{6}, kBearingData, Small, kCaption},
      {{6}, kOffCourseData, Small, kCaption},
      {{11}, kSecondDepthData, Large},
      {{9, 10, 11, 13, 21, 28}, kDepthData, Large},
      {{9, 10, 11, 13, 21, 28}, kTemperatureData, Small, tOverlay::kHideWhenInvalid, false},
      {{14}, kDepthData, Medium},
      {{14, 15}, kTemperatureData, Small},
  };
  std::vector<tOverlay> overlays;
  for (const tFirstBox& box : boxes) {
    if (std::ranges::count(box.slots, slot) == 0 || (isIceLayout && !box.onIce)) continue;
    overlays.emplace_back(tDeviceDataIdent(box.dataType, 0, true), box.size, box.flags);
  }
  return overlays;
}

std::optional<tByteArray> StoredBytes(int slot) {
  tMemoryStream stream;
  if (SettingsStore().ReadSetting(tOverlaySet::kRecord, slot, stream) != 0) return std::nullopt;
  return tByteArray(stream.Bytes().begin(), stream.Bytes().end());
}

std::vector<tOverlay> ReadOverlayArray(const tByteArray& bytes, const tUnitSettings& units) {
  tMemoryStream stream(bytes);
  tRecordFields<false> record(stream);
  int count = 0;
  record.Int16(count);
  if (count > tOverlaySet::kMostOverlays) return {};
  std::vector<tOverlay> overlays;
  while (std::ssize(overlays) < count && !stream.Underflow()) record.Part(overlays.emplace_back());
  tUnitSettings written;
  record.Part(written);
  if (stream.Underflow()) return overlays;  // by an older version: taken to be as they are now
  written.Mend();
  for (tOverlay& overlay : overlays) ConvertScale(overlay, written, units);
  return overlays;
}

void WriteOverlayArray(tStream& stream, tOverlaySet set) {
  tRecordFields<true> record(stream);
  stream.WriteInt16(set.overlays.size() + set.hidden.size());
  for (tOverlay& overlay : set.overlays) record.Part(overlay);
  for (tOverlay& overlay : set.hidden) record.Part(overlay);
  record.Part(set.units);
}

void HideGpsBoxes(tOverlaySet& set) {
  const auto gpsBoxes = std::ranges::stable_partition(set.overlays, [](const tOverlay& box) {
    return SubjectOf(box.source.data) != tSubject::Receiver;
  });
  set.hidden.assign(gpsBoxes.begin(), gpsBoxes.end());
  set.overlays.erase(gpsBoxes.begin(), gpsBoxes.end());
}

}  // namespace

bool tOverlaySet::FitsIntoRecord() const {
  tMemoryStream stream;
  WriteOverlayArray(stream, *this);
  return !stream.Overflow();
}

bool tOverlaySet::IsOutdated() const { return StoredBytes(slot) != stored; }

tOverlaySet LoadOverlayArray(int slot) {
  const tPageLayoutSettings layout = kPageLayoutSettings.Load();
  tOverlaySet set{slot, {}, StoredBytes(slot)};
  set.overlays =
      set.stored ? ReadOverlayArray(*set.stored, set.units) : FirstBoxes(slot, layout.iceLayout);
  if (layout.gpsHidden) HideGpsBoxes(set);
  return set;
}

bool SaveOverlayArray(tOverlaySet& set) {
  tMemoryStream stream;
  WriteOverlayArray(stream, set);
  const tByteArray bytes(stream.Bytes().begin(), stream.Bytes().end());
  const bool isThere = !stream.Overflow() && StoredBytes(set.slot) == bytes;
  if (!isThere && SettingsStore().WriteSetting(tOverlaySet::kRecord, set.slot, stream) != 0) {
    return false;
  }
  set.stored = bytes;
  return true;
}

void UpdateStoredOverlays() {
  // Two pages had the boxes of the full map before they got their own. A new unit has none there, and
  // stores that, so that this happens once.
  for (const int slot : {kTwoFlashersSlot, kSonarAndDataSlot}) {
    if (StoredBytes(slot)) continue;
    tOverlaySet set = LoadOverlayArray(kFullMapSlot);
    set.slot = slot;
    SaveOverlayArray(set);
  }
  // Scales did not tell their units: they are those of now.
  for (int slot = 0; slot < kOverlaySlots; ++slot) {
    if (tOverlaySet set = LoadOverlayArray(slot); set.stored) SaveOverlayArray(set);
  }
}

void CommitOverlayArray(int slot) {
  SettingsStore().SaveSetting(tOverlaySet::kRecord, slot);
  SettingsStore().SaveSetting(tScreenOptions::kRecord, 0);
}
