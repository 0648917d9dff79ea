#include <algorithm>

#include "storage/devices/sector_device.h"
#include "storage/fat/fat_engine.h"
#include "storage/fat/fat_files.h"
#include "storage/fat/fat_format.h"
#include "storage/fat/fat_label.h"
#include "storage/file_system_lock.h"

namespace {

constexpr std::string_view kLabelSigns = " @!#$%&'()-^_{}~`";

bool IsDrive(int drive) { return drive >= 0 && drive < tFatEngine::kDrives; }

bool IsLabelCharacter(char c) {
  return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
         kLabelSigns.find(c) != std::string_view::npos;
}

/** Formats a drive; it is unmounted before and after. */
bool Format(int drive, tFatError (*format)(tSectorDevice&, uint32_t), uint32_t argument) {
  tFileSystemGuard guard;
  if (!IsDrive(drive)) return EndFatCall(kFatInvalidDrive);
  if (FatEngine().drives[size_t(drive)].IsWriteProtected()) return EndFatCall(kFatAccessRefused);
  FatEngine().Unmount(drive);
  tSectorDevice* device = FatEngine().drives[size_t(drive)].Device();
  return EndFatCall(device ? format(*device, argument) : kFatDeviceFailed);
}

}  // namespace

void FatAttach(int drive, tSectorDevice* device) {
  tFileSystemGuard guard;
  if (!IsDrive(drive)) return;
  FatEngine().Unmount(drive);
  FatEngine().drives[size_t(drive)].Attach(device);
}

bool FatCheckDrive(int drive) {
  tFileSystemGuard guard;
  FatEngine().error = kFatOk;
  return FatEngine().Mounted(drive) != nullptr;
}

bool FatMount(int drive) {
  tFileSystemGuard guard;
  if (!FatCheckDrive(drive)) return false;
  FatRecountFree(drive);
  return true;
}

bool FatHasFailed(int drive) {
  tFileSystemGuard guard;
  return IsDrive(drive) && FatEngine().drives[size_t(drive)].HasFailed();
}

void FatForceUnmount(int drive) {
  tFileSystemGuard guard;
  if (IsDrive(drive)) FatEngine().Unmount(drive);
}

bool FatRelease(int drive) {
  tFileSystemGuard guard;
  tFatEngine& engine = FatEngine();
  if (!IsDrive(drive)) return EndFatCall(kFatInvalidDrive);
  if (!engine.drives[size_t(drive)].IsMounted()) return EndFatCall(kFatOk);
  if (!engine.FlushDrive(drive)) return EndFatCall(kFatNoSpace);
  engine.Unmount(drive);
  return EndFatCall(kFatOk);
}

bool FatFlushDrive(int drive) {
  tFileSystemGuard guard;
  return EndFatCall(FatEngine().FlushDrive(drive) ? kFatOk : kFatNoSpace);
}

int64_t FatFreeSpace(int drive) {
  tFileSystemGuard guard;
  tFatDrive* mounted = FatEngine().Mounted(drive);
  if (!mounted) return 0;
  return int64_t(mounted->Table().FreeClusters().value_or(0)) * mounted->Layout().ClusterBytes();
}

void FatRecountFree(int drive) {
  tFileSystemGuard guard;
  tFatDrive* mounted = FatEngine().Mounted(drive);
  if (!mounted || mounted->Layout().type != tFatType::Fat32) return;
  mounted->Table().ForgetFreeClusters();
  mounted->Table().FreeClusters();
}

int32_t FatClusterSize(int drive) {
  tFileSystemGuard guard;
  if (!IsDrive(drive) || !FatEngine().drives[size_t(drive)].IsMounted()) return 0;
  return int32_t(FatEngine().drives[size_t(drive)].Layout().ClusterBytes());
}

bool FatIsLegalLabel(std::string_view label) {
  label = label.substr(0, std::tuple_size_v<tShortName>);
  return std::all_of(label.begin(), label.end(), IsLabelCharacter);
}

bool FatSetLabel(int drive, std::string_view label) {
  tFileSystemGuard guard;
  tFatDrive* mounted = FatEngine().Mounted(drive);
  if (!mounted) return false;
  if (!FatIsLegalLabel(label)) return EndFatCall(kFatNotFound);
  if (mounted->IsWriteProtected()) return EndFatCall(kFatAccessRefused);
  label = label.substr(0, std::tuple_size_v<tShortName>);
  tShortName name;
  name.fill(' ');
  std::copy(label.begin(), label.end(), name.begin());
  return EndFatCall(SetFatLabel(*mounted, name, FatEngine().now));
}

bool FatReformat(int drive) {
  return Format(
      drive, [](tSectorDevice& device, uint32_t) { return FormatPartitioned(device); }, 0);
}

bool FatFormatDrive(int drive, uint32_t sectorOffset) {
  return Format(drive, FormatWhole, sectorOffset);
}

bool FatGetDeviceInfo(int drive, tFatDeviceInfo& info) {
  tFileSystemGuard guard;
  tSectorDevice* device = IsDrive(drive) ? FatEngine().drives[size_t(drive)].Device() : nullptr;
  if (!device) return false;
  const auto geometry = FormatGeometry(*device);
  if (!geometry) return false;
  info.sectorCount = device->GetSectorCount();
  info.heads = geometry->heads;
  info.sectorsPerTrack = geometry->sectorsPerTrack;
  info.cylinders = info.sectorCount / (info.heads * info.sectorsPerTrack);
  info.media = device->GetMediaInfo();
  return true;
}

bool FatSetDrive(int drive) {
  tFileSystemGuard guard;
  if (!IsDrive(drive)) return EndFatCall(kFatInvalidDrive);
  FatEngine().currentDrive = drive;
  return true;
}

int FatGetDrive() {
  tFileSystemGuard guard;
  return FatEngine().currentDrive;
}

void FatSetDateTime(const tDateTime& now) {
  tFileSystemGuard guard;
  FatEngine().now = MakeFatStamp(now);
}

tFatError FatGetErrno() {
  tFileSystemGuard guard;
  return FatEngine().error;
}
