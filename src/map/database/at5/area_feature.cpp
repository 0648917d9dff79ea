#include "map/database/at5/area_feature.h"

#include "core/kernel_lock.h"

void tAT5AreaFeature::Read(tAT5Reader& in, std::uint32_t flags) {
  if (flags & kName) skipsName ? in.SkipText() : void(name = in.Text());
  if (flags & kStyles) styles.Read(in);
  if (flags & kParts) partTemplate.IsReadAgain() ? ReadParts(in) : ReadObject(in, partTemplate);
  if (flags & kValue) value = ReadHeight(in);
  if (flags & kPlace) place = in.Packed();
}

void tAT5AreaFeature::ReadParts(tAT5Reader& in) {
  partCount = 0;
  for (int left = in.Count(1); left > 0 && in.IsGood(); --left) {
    KernelSafePoint();
    if (partCount == parts.size()) parts.push_back(partTemplate);
    parts[partCount].ReadBlock(in);
    if (parts[partCount].Count() > 0) ++partCount;
  }
}
