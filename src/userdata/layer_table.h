#pragma once

#include <optional>
#include <vector>

#include "userdata/map_layer.h"
#include "userdata/store_result.h"

class tMemoryStream;
class tStoredObjects;

/** The layers of the maps in groups, which the user shows and hides. A scan of the cards tells
 * which there are; the user's choices stay while a card is away. Layers go by their English names.
 */
class tLayerTable {
 public:
  int GetLayerGroupCount() const;
  std::optional<tMapLayer> GetLayerGroupAt(int index) const;
  /** Nothing for a group that no card has had yet. */
  std::optional<tMapLayer> GetLayerGroupState(const tString& group) const;
  /** Registering, and showing or hiding, makes a group or a layer that is new. */
  void RegisterLayerGroup(const tString& group, bool present, bool searchable);
  void SetLayerGroupVisible(const tString& group, bool visible);

  int GetLayerCount(const tString& group) const;
  std::optional<tMapLayer> GetLayerAt(const tString& group, int index) const;
  std::optional<tMapLayer> GetLayerState(const tString& group, const tString& layer) const;
  void RegisterLayer(const tString& group, const tString& layer, bool present, bool searchable);
  void SetLayerVisible(const tString& group, const tString& layer, bool visible);

  /** Before a scan: no layer is present or searchable any more. */
  void ClearLayerPresence();
  void DeleteAllLayerGroups();
  tStoreResult SaveLayers();

 protected:
  explicit tLayerTable(tStoredObjects& objects);

  void LoadLayers(tMemoryStream& body);
  void ForgetLayers();
  bool SaveChangedLayers();

 private:
  struct tGroup {
    tMapLayer state;
    std::vector<tMapLayer> layers;

    void Fields(auto& record) {
      auto count = static_cast<std::uint16_t>(layers.size());
      record.Part(state).UInt16(count);
      layers.resize(count);
      for (tMapLayer& layer : layers) record.Part(layer);
    }
  };
  const tGroup* Find(const tString& name) const;
  /** The group of that name, made when it is new. */
  tGroup& Group(const tString& name);

  tStoredObjects& objects;
  std::vector<tGroup> groups;
  bool changed = false;  // since the layers were saved
};
