#include "dialogs/nav/finds/categories.h"

#include "map/database/at5/library.h"
#include "ui/toolkit/page_layout_settings.h"
#include "userdata/data_storage_proxy.h"

namespace {

bool Serves(const std::optional<tMapLayer>& layer, tCategoryUse use) {
  return layer && layer->present && (use == tCategoryUse::Drawing || layer->searchable);
}

}  // namespace

std::vector<tMapLayer> ListedGroups(tCategoryUse use) {
  const bool isAviator = kPageLayoutSettings.Load().use == tPageLayoutSettings::kAviation;
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  std::vector<tMapLayer> groups;
  for (int i = 0; i < store->GetLayerGroupCount(); ++i) {
    const auto group = store->GetLayerGroupAt(i);
    if (!Serves(group, use) || (group->name == "Aviation" && !isAviator)) continue;
    // It stands for all the others, and has nothing of its own to draw.
    if (use == tCategoryUse::Drawing && group->name == tAT5SearchCategory::kAll) continue;
    groups.push_back(*group);
  }
  return groups;
}

std::vector<tMapLayer> ListedLayers(const tString& group, tCategoryUse use) {
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  std::vector<tMapLayer> layers;
  for (int i = 0; i < store->GetLayerCount(group); ++i) {
    const auto layer = store->GetLayerAt(group, i);
    if (Serves(layer, use) && layer->name != "Runway Extensions") layers.push_back(*layer);
  }
  return layers;
}
