#include "map/database/info_record.h"

std::optional<tMapObjectInfo> GetObjectInfo(const tSharedHandle& object) {
  const tAT5InfoRecord* record = InfoOf(object);
  if (!record) return std::nullopt;
  const auto* point = InfoOf<tAT5PointInfo>(object);
  return tMapObjectInfo{
      point ? tPointDetails(*point) : tPointDetails(), record->kind,     record->name,
      point ? point->position : tMercatorPoint(),      record->category, record->subcategory};
}

bool IsCitiesName(const tString& category, const tString& subcategory) {
  return category.FindString("Cities") == 0 || subcategory.FindString("Cities") == 0;
}

bool tMapObjectInfo::IsCity() const { return IsCitiesName(category, subcategory); }
