#include "instruments/layoutfile/layout_transfer.h"

#include "core/kernel_lock.h"
#include "instruments/layoutfile/layout_xml.h"
#include "instruments/overlays/overlay_slots.h"
#include "instruments/overlays/overlay_sources.h"
#include "kernel/job_queue.h"
#include "n2k/data/catalogue.h"
#include "n2k/devices/bus_data.h"
#include "nav/present.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/shell.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"
#include "userdata/card_file.h"

namespace {

using enum tLayoutResult;

tLayoutTransfer transfer;  // under the kernel lock

tJobQueue& Jobs() {
  static auto& jobs = *new tJobQueue;
  return jobs;
}

void Report(int event, tLayoutTransfer now) {
  {
    const tKernelLock lock;
    transfer = now;
  }
  System().PostEvent(event);
}

/** Runs a transfer between its events. */
tLayoutResult Reported(int progressEvent, int endEvent, auto work) {
  const auto progress = [=](int percent) { Report(progressEvent, {percent, Done}); };
  progress(0);
  const tLayoutResult result = work(progress);
  Report(progressEvent, {100, result});
  System().PostEvent(endEvent);
  return result;
}

tScreenLayout StoredLayout(std::optional<int> onlySlot) {
  tScreenLayout layout;
  for (int slot = 0; slot < kOverlaySlots; ++slot) {
    if (onlySlot.value_or(slot) != slot) continue;
    tOverlaySet& set = layout.sets.emplace_back(LoadOverlayArray(slot));
    std::ranges::move(std::exchange(set.hidden, {}), std::back_inserter(set.overlays));
    for (const tOverlay& box : set.overlays) {
      const tDataValue value = GetDataValue(FollowPosition(box.source));
      const bool isNamed = (value.ident.dataflags & tDataIdent::kOwnText) != 0;
      if (isNamed) layout.captions.push_back({box.source, value.text});
    }
  }
  return layout;
}

void Store(tScreenLayout& layout) {
  for (const auto& [item, text] : layout.captions) SetValueCaption(FollowPosition(item), text);
  if (!layout.captions.empty()) BusData()->devices.Save();  // they are kept with the devices
  for (tOverlaySet& set : layout.sets) {
    SaveOverlayArray(set);
    CommitOverlayArray(set.slot);
  }
  Shell().NotifyDisplaySettingsChanged();
}

}  // namespace

tLayoutTransfer LayoutTransfer() {
  const tKernelLock lock;
  return transfer;
}

tLayoutResult SaveScreenLayout(int drive, const tString& name, std::optional<int> slot) {
  return Reported(kLayoutSavingEvent, kLayoutSavedEvent, [&](const auto& progress) {
    if (!tFlashProxy().GetVolumeInfo(drive).mounted) return NotOpened;
    const std::string text = WriteScreenLayout(StoredLayout(slot), progress);
    const std::span bytes(reinterpret_cast<const std::uint8_t*>(text.data()), text.size());
    switch (ReplaceCardFile(CardPath(drive, name), bytes, PresentNow().time.local)) {
      case tVolumeResult::Done:
        return Done;
      case tVolumeResult::Full:
        return CardFull;
      default:
        return WriteFailed;
    }
  });
}

tLayoutResult LoadScreenLayout(std::int32_t fileId) {
  return Reported(kLayoutLoadingEvent, kLayoutLoadedEvent, [&](const auto& progress) {
    tCardFile file(CardPathOf(fileId), kFatRead);
    if (!file.IsOpen()) return NotOpened;

    bool hasFailed = false;
    const auto read = [&](std::span<std::uint8_t> bytes) {
      const int count = file.Read(bytes);
      hasFailed = hasFailed || count < 0;
      return count;
    };
    tXmlReader reader;
    if (!reader.Open(read, file.Size())) return Damaged;
    auto layout = ReadScreenLayout(reader, progress);
    if (!layout || hasFailed) return Damaged;
    if (!std::ranges::all_of(layout->sets, &tOverlaySet::FitsIntoRecord)) return Damaged;
    Store(*layout);
    return Done;
  });
}

void StartLayoutSave(int drive, const tString& name, std::optional<int> slot) {
  Jobs().Add([=] { SaveScreenLayout(drive, name, slot); });
}

void StartLayoutLoad(std::int32_t fileId) {
  Jobs().Add([=] { LoadScreenLayout(fileId); });
}

void OverlayDataMain() { Jobs().Work(); }
