#include "map/database/database_proxy.h"

#include <mutex>
#include <ranges>

#include "map/database/atlas_catalogue.h"
#include "map/database/database_mail.h"
#include "map/database/map_database.h"
#include "map/database/map_read_lock.h"
#include "map/database/render/marked_objects.h"

namespace {

int CountInCategory(const tAT5Library& library, const tAT5SearchCategory& category,
                    const tString& text) {
  const int star = text.Find('*');
  const tString key = star > 0 ? text.Mid(0, star - 1) : text;
  const int length = star > 0 ? star : tString::kMaxLength;
  tAT5Reader in;
  library.OpenReader(in);
  const auto order = [&](int i) {
    return library.ReadCategoryName(in, category, i)
        .ComparePrefix(key, length, library.version >= kModernMapVersion);
  };
  const auto all = std::views::iota(0, category.count);
  const auto first = std::ranges::partition_point(all, [&](int i) { return order(i) < 0; });
  const auto end =
      std::ranges::partition_point(first, all.end(), [&](int i) { return order(i) <= 0; });
  return static_cast<int>(end - first);
}

}  // namespace

std::optional<tMapObjectInfo> tDatabaseProxy::GetObjectInfo(const tSharedHandle& object) const {
  return ::GetObjectInfo(object);
}

void tDatabaseProxy::SetRouteObjects(std::vector<tSharedHandle> objects) const {
  MapDatabase().SetRouteObjects(std::move(objects));
}

void tDatabaseProxy::DrawObjectNow(int window, const tSharedHandle& surface, tScreenPoint offset,
                                   const tViewTransform& view, const tSharedHandle& object,
                                   bool outlined) const {
  // No rescan takes the maps' symbols away meanwhile.
  const std::unique_lock lock(MapDatabase().Slot(window).mutex, std::try_to_lock);
  if (!lock) return;
  tCanvas canvas;
  canvas.Attach(surface);
  DrawMarkedObject(canvas, view, offset, object, outlined);
}

void tDatabaseProxy::TryCopyHitList(int window, std::vector<tLabelQueueEntry>& labels) const {
  tMapViewSlot& slot = MapDatabase().Slot(window);
  if (const std::unique_lock lock{slot.mutex, std::try_to_lock}) labels = slot.labels;
}

template <class tRequest, class tReply>
auto tDatabaseProxy::Ask(const auto& question) {
  tRef<tMessage> reply;
  const bool isAnswered = Transact(MakeRef<tRequest>(question), tReply::kCode, reply) == kDone;
  return isAnswered ? std::move(reply->As<tReply>().answer) : std::nullopt;
}

std::optional<double> tDatabaseProxy::GetChartZoom(const tChartZoomQuery& query) {
  return Ask<tChartZoomRequest, tChartZoomReply>(query);
}

std::optional<tChartDetails> tDatabaseProxy::GetChartObjectDetails(const tSharedHandle& object) {
  return Ask<tChartDetailsRequest, tChartDetailsReply>(object);
}

std::optional<tChartDetails> tDatabaseProxy::GetChartPointObjects(const tSharedHandle& object) {
  return Ask<tChartPointsRequest, tChartPointsReply>(object);
}

void tDatabaseProxy::RequestRescan() const { Post<tRescanRequest>(); }
void tDatabaseProxy::RequestLayerRescan() const { Post<tLayerRescanRequest>(); }

bool tDatabaseProxy::AddScanListener(int key, const tMailAddress& listener) const {
  return MapDatabase().AddScanListener(key, listener);
}

bool tDatabaseProxy::HasAddressData() const { return MapDatabase().HasAddressData(); }

int tDatabaseProxy::CountNameMatches(const tString& category, const tString& subcategory,
                                     bool matchSubcategory, const tString& text) const {
  const tMapReadGuard guard;
  int count = 0;
  for (const tRef<tAT5Library>& library : MapDatabase().Catalogue().atlases) {
    for (const tAT5SearchCategory& list : library->categories) {
      if (!library->HasLayerFlag(list.feature, tAT5Library::kExists)) continue;
      if (list.name != category || (matchSubcategory && list.secondName != subcategory)) continue;
      count += CountInCategory(*library, list, text);
    }
  }
  return count;
}
