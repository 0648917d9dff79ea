#include "instruments/gauges/card_roots.h"

#include "storage/flash_proxy.h"
#include "storage/volume_type.h"

std::vector<std::string> CardRoots() {
  const tFlashProxy flash;
  std::vector<std::string> roots;
  for (int drive = 0; drive < flash.GetVolumeCount(); ++drive) {
    const tVolumeInfo volume = flash.GetVolumeInfo(drive);
    if (!volume.present || !volume.mounted || !IsCardVolumeType(volume.type)) continue;
    roots.push_back({static_cast<char>('A' + drive), ':', '\\'});
  }
  return roots;
}
