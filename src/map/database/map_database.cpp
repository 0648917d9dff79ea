#include "map/database/map_database.h"

#include <mutex>

#include "core/first_settings.h"
#include "map/database/at5/tile_cache.h"
#include "map/database/atlas_catalogue.h"
#include "map/database/database_mail.h"
#include "map/database/layer_scan.h"
#include "map/database/map_read_lock.h"
#include "map/database/poi_overlays.h"
#include "map/database/render/view_maps.h"
#include "map/database/road_names.h"
#include "map/database/vector_charts.h"
#include "services/alarms/alarm_id.h"
#include "services/eventgen/event_generator.h"
#include "storage/flash_proxy.h"
#include "ui/shell/groupmanager/group_manager_proxy.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "ui/toolkit/system.h"
#include "ui/toolkit/system_event.h"

namespace {

constexpr tMapLayerCode kOwnLayers[] = {kPrepareViewLayer,  kChartAreasLayer,    kLowOutlinesLayer,
                                        kChartLinesLayer,   kHighOutlinesLayer,  kFirstDetailLayer,
                                        kChartTextsLayer,   kChartOutlinesLayer, kChartSymbolsLayer,
                                        kMarkedObjectsLayer};

template <class tRequest, class tReply>
void Answer(tMessage& message, auto question) {
  const tRequest& request = message.As<tRequest>();
  const tMapReadGuard guard;
  Post<tReply>(request.replyTo, (VectorCharts().*question)(request.question));
}

}  // namespace

tMapDatabase::tMapDatabase()
    : catalogue(std::make_unique<tAtlasCatalogue>()), overlays(std::make_unique<tPoiOverlays>()) {}
tMapDatabase::~tMapDatabase() = default;

tMapDatabase& MapDatabase() {
  static tMapDatabase& database = *new tMapDatabase;
  return database;
}

void tMapDatabase::SetRouteObjects(std::vector<tSharedHandle> objects) {
  const std::lock_guard lock(mutex);
  routeObjects = std::move(objects);
}

std::vector<tSharedHandle> tMapDatabase::RouteObjects() const {
  const std::lock_guard lock(mutex);
  return routeObjects;
}

bool tMapDatabase::AddScanListener(int key, const tMailAddress& listener) {
  const std::lock_guard lock(mutex);
  return scanListeners.Add(key, listener);
}

void tMapDatabase::Run() {
  const tRef<tMailbox> mailbox = MakeRef<tMailbox>();
  address = mailbox->Address();
  tComponentServer::Watch(tComponent::Flash, address);
  tComponentServer::Register(tComponent::Database, {address});
  for (;;) {
    mailbox->WaitForMail();
    if (const tRef<tMessage> message = mailbox->GetMail()) OnMail(*message);
  }
}

void tMapDatabase::OnMail(tMessage& message) {
  const auto is = [&](tComponent service, auto code) {
    return message.service == service && message.code == static_cast<int>(code);
  };
  using enum tComponent;
  if (is(Plotter, tDrawLayerMessage::kCode)) {
    QueueDrawJob(std::move(message.As<tDrawLayerMessage>().order));
  } else if (is(Plotter, tCancelLayerMessage::kCode)) {
    CancelDrawJob(message.As<tCancelLayerMessage>().ticket);
  } else if (is(ComponentServer, tServiceMessage::Located)) {
    tFlashProxy().RegisterFileListener(0, address);
  } else if (is(Flash, tFlashNews::Files) || is(Database, tRescanRequest::kCode)) {
    Rescan();
  } else if (is(Database, tLayerRescanRequest::kCode)) {
    RescanLayers();
  } else if (is(Database, tChartZoomRequest::kCode)) {
    Answer<tChartZoomRequest, tChartZoomReply>(message, &tVectorCharts::Zoom);
  } else if (is(Database, tChartDetailsRequest::kCode)) {
    Answer<tChartDetailsRequest, tChartDetailsReply>(message, &tVectorCharts::ObjectDetails);
  } else if (is(Database, tChartPointsRequest::kCode)) {
    Answer<tChartPointsRequest, tChartPointsReply>(message, &tVectorCharts::PointObjects);
  }
}

void tMapDatabase::Change(auto change) {
  {
    const std::lock_guard lock(mutex);
    for (const auto& job : jobs) job->isCancelled = true;
  }
  scanBegins.Tell();
  for (tMapViewSlot& slot : slots) slot.mutex.Lock();
  MapReadLock().EnterWrite();
  ClearRoadNameCache();
  change();
  MapReadLock().LeaveWrite();
  for (tMapViewSlot& slot : slots) slot.mutex.Unlock();
}

void tMapDatabase::RescanLayers() {
  Change([&] { ScanLayers(*catalogue); });
  tGroupManagerProxy().NotifyDisplaySettingsChanged();
  EventGenerator().PostEvent(kMapContentEvent);
}

void tMapDatabase::Rescan() {
  TellScanState(true);
  Change([&] {
    for (tMapViewSlot& slot : slots) {
      slot.isPrepared = false;
      slot.maps->Clear();
      slot.labels.clear();
    }
    TileCache().Clear();
    RegisterDrawLayers(false);
    catalogue->ScanAtlases();
    RegisterDrawLayers(true);
    ScanLayers(*catalogue);
    overlays->LoadOverlays();
    VectorCharts().ReloadCharts();
    BeginWithEuropeanUnits(catalogue->hasEuropeRegion);
    hasAddressData = std::ranges::any_of(catalogue->atlases,
                                         [](const auto& map) { return map->hasAddressData; });
  });
  ShowNotices();
  tGroupManagerProxy().Refresh();
  EventGenerator().PostEvent(kMapContentEvent);
  TellScanState(false);
  ++scanGeneration;
}

void tMapDatabase::TellScanState(bool isScanning) {
  const tSubscriberList listeners = [&] {
    const std::lock_guard lock(mutex);
    return scanListeners;
  }();
  for (const auto& listener : listeners) {
    Post<tScanStateMessage>(listener.address, listener.key, scanGeneration, isScanning);
  }
}

void tMapDatabase::RegisterDrawLayers(bool on) {
  for (const tAT5Layer& layer : catalogue->drawLayers) {
    if (!on) {
      PlotLayers().UnregisterLayerHandler(layer.code, address);
    } else if (!PlotLayers().Handlers().contains(layer.code)) {
      // A map must not take the place of the user's waypoints, which would be gone for good.
      PlotLayers().RegisterLayerHandler(layer.code, address);
    }
  }
  for (const int layer : kOwnLayers) PlotLayers().RegisterLayerHandler(layer, address);
}

void tMapDatabase::ShowNotices() {
  if (hasShownNotices) return;
  const tString notices = catalogue->ReadNotices();
  hasShownNotices = !notices.IsEmpty();
  if (hasShownNotices && !kTestsSetting.Load().on) System().RaiseAlarm(kMapNoticeAlarm, notices);
}
