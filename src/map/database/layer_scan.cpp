#include "map/database/layer_scan.h"

#include <algorithm>

#include "core/kernel_lock.h"
#include "map/database/atlas_catalogue.h"
#include "storage/file_type.h"
#include "storage/flash_proxy.h"
#include "ui/toolkit/page_layout_settings.h"
#include "userdata/chart_layers.h"
#include "userdata/data_storage_proxy.h"

namespace {

using tDefinition = tAT5FeatureDefinition;

/** Whatever the maps say, groups whose names begin so start hidden, and so does this layer. */
constexpr const char* kHiddenGroups[] = {"Aviation", "Hunting", "Topo Boundaries"};
constexpr const char* kHiddenLayer = "Chart Borders";

bool StartsShown(const tString& group) {
  return std::ranges::none_of(kHiddenGroups,
                              [&](const char* hidden) { return group.FindString(hidden) == 0; });
}

bool HasCharts() {
  for (const tFileInfo& file : tFlashProxy().Files()) {
    if (file.fileType == kChartFile && !file.busy) return true;
  }
  return false;
}

/** Tells whether the user sees it. A group or layer is offered when any of its definitions is. */
bool Register(const tDefinition& definition, bool isAviator) {
  const tString &group = definition.category, &layer = definition.subcategory;
  if (definition.type == tAT5FeatureType::Grid || group.IsEmpty()) return true;
  const tDataStorageProxy store;
  const auto isOffered = [&](const std::optional<tMapLayer>& known) {
    return definition.uses & tDefinition::kOffered || (known && known->searchable);
  };

  const std::optional<tMapLayer> knownGroup = store->GetLayerGroupState(group);
  const bool isGroupShown =
      knownGroup && (isAviator || group != "Aviation")
          ? knownGroup->visible
          : !(definition.show & tDefinition::kGroupStartsHidden) && StartsShown(group);
  store->RegisterLayerGroup(group, true, isOffered(knownGroup));
  store->SetLayerGroupVisible(group, isGroupShown);

  const bool startsShown = !(definition.show & tDefinition::kLayerStartsHidden);
  if (layer.IsEmpty()) return isGroupShown && (knownGroup || startsShown);
  const std::optional<tMapLayer> known = store->GetLayerState(group, layer);
  const bool isShown = known ? known->visible : startsShown && layer != kHiddenLayer;
  store->RegisterLayer(group, layer, true, isOffered(known));
  store->SetLayerVisible(group, layer, isShown);
  return isGroupShown && isShown;
}

void BindCategories(tAT5Library& library, int feature, const tDefinition& definition) {
  for (tAT5SearchCategory& category : library.categories) {
    if (category.feature < 0 && category.name == definition.category &&
        category.secondName == definition.subcategory) {
      category.feature = feature;
    }
  }
}

}  // namespace

void ScanLayers(tAtlasCatalogue& catalogue) {
  const bool hasCharts = HasCharts();
  const bool isAviator = kPageLayoutSettings.Load().use == tPageLayoutSettings::kAviation;
  const tDataStorageProxy store;
  const auto lock = store->Lock();
  store->ClearLayerPresence();
  for (const tRef<tAT5Library>& library : catalogue.atlases) {
    library->layerFlags.assign(library->definitions.size(), 0);
    for (int feature = 0; feature < std::ssize(library->definitions); ++feature) {
      KernelSafePoint();
      const tDefinition* definition = library->FindDefinition(feature);
      if (!definition) continue;
      BindCategories(*library, feature, *definition);
      const bool isShown = Register(*definition, isAviator);
      if (definition->show & tDefinition::kNeverDrawn) continue;
      library->layerFlags[feature] = tAT5Library::kExists | (isShown ? tAT5Library::kShown : 0);
    }
  }
  if (!hasCharts) return;
  store->RegisterLayerGroup(kChartLayerGroup, true, false);
  for (const char* layer : kChartLayerNames) {
    store->RegisterLayer(kChartLayerGroup, layer, true, false);
  }
}
