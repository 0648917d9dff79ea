#pragma once

#include <optional>
#include <vector>

#include "kernel/service_proxy.h"
#include "map/database/chart_questions.h"
#include "map/database/info_record.h"
#include "map/database/map_label.h"

/** The maps for pages and screens, from any task. */
class tDatabaseProxy : public tServiceProxy {
 public:
  tDatabaseProxy() : tServiceProxy(tComponent::Database) {}

  // ---- objects that a search has found
  /** Nothing for an empty handle. */
  std::optional<tMapObjectInfo> GetObjectInfo(const tSharedHandle& object) const;
  /** Those on the way to the destination, which pictures show from now on whatever their layer. */
  void SetRouteObjects(std::vector<tSharedHandle> objects) const;

  // ---- the picture of a window
  /** Marks an object on the finished picture, which is shifted by `offset` and tilted as the view
   *  says. Never waits: nothing while the window's maps are being drawn or searched. */
  void DrawObjectNow(int window, const tSharedHandle& surface, tScreenPoint offset,
                     const tViewTransform& view, const tSharedHandle& object, bool outlined) const;
  /** The symbols and names of a tilted picture. Leaves the list alone while a layer is being drawn. */
  void TryCopyHitList(int window, std::vector<tLabelQueueEntry>& labels) const;

  // ---- vector charts. Nothing, too, when the service does not answer in time
  /** Metres for a pixel. */
  std::optional<double> GetChartZoom(const tChartZoomQuery& query);
  /** The services of a port. */
  std::optional<tChartDetails> GetChartObjectDetails(const tSharedHandle& object);
  std::optional<tChartDetails> GetChartPointObjects(const tSharedHandle& object);

  // ---- the catalogue
  /** The user has chosen other map data. Neither of the two waits. */
  void RequestRescan() const;
  /** He has shown or hidden layers. */
  void RequestLayerRescan() const;
  /** For tScanStateMessage (database_mail.h). False when five listen already. */
  bool AddScanListener(int key, const tMailAddress& listener) const;
  /** Some map has house numbers. */
  bool HasAddressData() const;
  /** Objects of a category, or with `matchSubcategory` of one of its parts, that have this name. A '*'
   *  behind the first letter stands for any rest. Waits for a rescan. */
  int CountNameMatches(const tString& category, const tString& subcategory, bool matchSubcategory,
                       const tString& text) const;

 private:
  template <class tRequest, class tReply>
  auto Ask(const auto& question);
};
