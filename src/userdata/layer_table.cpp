#include "userdata/layer_table.h"

#include <algorithm>
#include <mutex>

#include "userdata/chart_layers.h"
#include "userdata/stored_objects.h"

namespace {

const tMapLayer* FindLayer(const std::vector<tMapLayer>& layers, const tString& name) {
  const auto found = std::ranges::find(layers, name, &tMapLayer::name);
  return found == layers.end() ? nullptr : &*found;
}

/** At most, in an object. */
std::size_t SizeOf(const tMapLayer& layer) {
  constexpr int kCountAndFlags = 7;
  constexpr int kMostPerCharacter = 4;  // with page switches around each
  return kCountAndFlags + kMostPerCharacter * layer.name.Length();
}

/** The layer of that name, made when it is new. */
tMapLayer& Layer(std::vector<tMapLayer>& layers, const tString& name) {
  if (const tMapLayer* layer = FindLayer(layers, name)) return const_cast<tMapLayer&>(*layer);
  return layers.emplace_back(tMapLayer{.name = name});
}

}  // namespace

tLayerTable::tLayerTable(tStoredObjects& objects) : objects(objects) { ForgetLayers(); }

const tLayerTable::tGroup* tLayerTable::Find(const tString& name) const {
  const auto found =
      std::ranges::find_if(groups, [&](const tGroup& group) { return group.state.name == name; });
  return found == groups.end() ? nullptr : &*found;
}

tLayerTable::tGroup& tLayerTable::Group(const tString& name) {
  if (const tGroup* group = Find(name)) return const_cast<tGroup&>(*group);
  return groups.emplace_back(tGroup{.state = {.name = name}, .layers = {}});
}

int tLayerTable::GetLayerGroupCount() const {
  std::lock_guard lock(objects.mutex);
  return static_cast<int>(groups.size());
}

std::optional<tMapLayer> tLayerTable::GetLayerGroupAt(int index) const {
  std::lock_guard lock(objects.mutex);
  if (index < 0 || index >= GetLayerGroupCount()) return std::nullopt;
  return groups[index].state;
}

std::optional<tMapLayer> tLayerTable::GetLayerGroupState(const tString& name) const {
  std::lock_guard lock(objects.mutex);
  const tGroup* group = Find(name);
  return group ? std::optional(group->state) : std::nullopt;
}

int tLayerTable::GetLayerCount(const tString& name) const {
  std::lock_guard lock(objects.mutex);
  const tGroup* group = Find(name);
  return group ? static_cast<int>(group->layers.size()) : 0;
}

std::optional<tMapLayer> tLayerTable::GetLayerAt(const tString& name, int index) const {
  std::lock_guard lock(objects.mutex);
  if (index < 0 || index >= GetLayerCount(name)) return std::nullopt;
  return Find(name)->layers[index];
}

std::optional<tMapLayer> tLayerTable::GetLayerState(const tString& name,
                                                    const tString& layerName) const {
  std::lock_guard lock(objects.mutex);
  const tGroup* group = Find(name);
  const tMapLayer* layer = group ? FindLayer(group->layers, layerName) : nullptr;
  return layer ? std::optional(*layer) : std::nullopt;
}

void tLayerTable::RegisterLayerGroup(const tString& name, bool present, bool searchable) {
  std::lock_guard lock(objects.mutex);
  tMapLayer& group = Group(name).state;
  group.present = present;
  group.searchable = searchable;
  changed = true;
}

void tLayerTable::SetLayerGroupVisible(const tString& name, bool visible) {
  std::lock_guard lock(objects.mutex);
  Group(name).state.visible = visible;
  changed = true;
}

void tLayerTable::RegisterLayer(const tString& name, const tString& layerName, bool present,
                                bool searchable) {
  std::lock_guard lock(objects.mutex);
  tMapLayer& layer = Layer(Group(name).layers, layerName);
  layer.present = present;
  layer.searchable = searchable;
  changed = true;
}

void tLayerTable::SetLayerVisible(const tString& name, const tString& layerName, bool visible) {
  std::lock_guard lock(objects.mutex);
  Layer(Group(name).layers, layerName).visible = visible;
  changed = true;
}

void tLayerTable::ClearLayerPresence() {
  std::lock_guard lock(objects.mutex);
  for (tGroup& group : groups) {
    group.state.present = group.state.searchable = false;
    for (tMapLayer& layer : group.layers) layer.present = layer.searchable = false;
  }
}

void tLayerTable::DeleteAllLayerGroups() {
  std::lock_guard lock(objects.mutex);
  ForgetLayers();
  objects.RemoveAll(tDSType::MapLayers);
}

tStoreResult tLayerTable::SaveLayers() {
  std::lock_guard lock(objects.mutex);
  return SaveChangedLayers() ? kStored : objects.Refusal();
}

/** A group that is too long for one object goes on in the next, which names it again. */
bool tLayerTable::SaveChangedLayers() {
  if (!changed) return true;
  for (std::size_t i = 0; i < groups.size(); ++i) {
    tGroup part{.state = groups[i].state, .layers = {}};
    int number = 0;
    std::size_t size = SizeOf(part.state);
    const auto put = [&] {
      return objects.PutRecord({tDSType::MapLayers, static_cast<std::int16_t>(i), number++}, part);
    };
    for (const tMapLayer& layer : groups[i].layers) {
      if (size + SizeOf(layer) > tStoredObjects::kLongestBody) {
        if (!put()) return false;
        part.layers.clear();
        size = SizeOf(part.state);
      }
      part.layers.push_back(layer);
      size += SizeOf(layer);
    }
    if (!put()) return false;
  }
  changed = false;
  return true;
}

void tLayerTable::LoadLayers(tMemoryStream& body) {
  tGroup part;
  ReadFields(body, part);
  tGroup& group = Group(part.state.name);
  group.state = part.state;
  for (const tMapLayer& layer : part.layers) Layer(group.layers, layer.name) = layer;
}

void tLayerTable::ForgetLayers() {
  groups.clear();
  // Those of the charts are there, and shown, from the first start on.
  for (const char* layer : kChartLayerNames) Layer(Group(kChartLayerGroup).layers, layer);
  changed = false;
}
