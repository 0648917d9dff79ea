#include "storage/volume_factory.h"

#include "host/file.h"
#include "host/folder.h"
#include "host/parallel_port.h"
#include "kernel/host/plugs.h"
#include "kernel/start.h"
#include "storage/background_map_volume.h"
#include "storage/devices/file_card.h"
#include "storage/devices/image_file_device.h"
#include "storage/devices/line_wire.h"
#include "storage/devices/parallel_port_card.h"
#include "storage/fat_volume.h"
#include "storage/internal_flash_volume.h"
#include "storage/map_directory_volume.h"
#include "storage/registry_volume.h"
#include "storage/single_file_volume.h"

namespace {

constexpr tVolumeType kDriveTypes[] = {VolumeTypeSdCard, VolumeTypeMapDirectory,
                                       VolumeTypeMapDirectory, VolumeTypeBackgroundMap};

/** How many drives of the same type come before. */
int InstanceOf(int drive) {
  int instance = 0;
  for (int before = 0; before < drive; before++) {
    instance += kDriveTypes[before] == kDriveTypes[drive];
  }
  return instance;
}

std::unique_ptr<tVolume> MakeCard(int instance, int drive, const std::string& named) {
  const std::string path = named.empty() ? HostFiles().folder + "/card.img" : named;
  if (!host::IsParallelPort(path))
    return std::make_unique<tFatVolume>(drive, std::make_unique<tFileCard>(instance, path));
  auto port = host::OpenParallelPort(path);
  if (!port) TellUnopened(path);
  auto wire = std::make_unique<tLineWire>(std::move(port), instance);
  return std::make_unique<tFatVolume>(
      drive, std::make_unique<tParallelPortCard>(instance, std::move(wire)));
}

std::unique_ptr<tVolume> MakeMapDirectory(int instance, int drive, const std::string& named) {
  using tUse = tMapDirectoryVolume::tUse;
  if (!named.empty()) return std::make_unique<tMapDirectoryVolume>(drive, named, tUse::Stick);
  const std::string folder = HostFiles().folder + "/Maps" + std::to_string(instance);
  return std::make_unique<tMapDirectoryVolume>(drive, host::HostPath(folder), tUse::Maps);
}

}  // namespace

std::unique_ptr<tVolume> CreateVolume(int drive) {
  const int instance = InstanceOf(drive);
  const std::string named =
      PluggedIn("DRIVES", std::string(1, static_cast<char>('A' + drive))).value_or("");
  if (!named.empty() && !host::tFile(named, host::tFile::tAccess::Read).IsOpen()) {
    TellUnopened(named);
  }
  switch (kDriveTypes[drive]) {
    case VolumeTypeBackgroundMap:
      return std::make_unique<tBackgroundMapVolume>(instance, drive);
    case VolumeTypeInternalFlash:
      return std::make_unique<tInternalFlashVolume>(instance, drive);
    case VolumeTypeImageCard:
      return std::make_unique<tFatVolume>(
          drive, std::make_unique<tImageFileDevice>(instance, HostFiles().deviceImage));
    case VolumeTypeSdCard:
      return MakeCard(instance, drive, named);
    case VolumeTypeMapDirectory:
      return MakeMapDirectory(instance, drive, named);
    case VolumeTypeRegistry:
      return std::make_unique<tRegistryVolume>(drive);
    case VolumeTypeSingleFile:
      return std::make_unique<tSingleFileVolume>(drive);
    default:
      return nullptr;
  }
}
