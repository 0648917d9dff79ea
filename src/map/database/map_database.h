#pragma once

#include <array>
#include <atomic>
#include <deque>
#include <memory>
#include <vector>

#include "core/news.h"
#include "kernel/event_flags.h"
#include "kernel/subscriber_list.h"
#include "map/database/map_draw_job.h"

struct tAtlasCatalogue;
struct tPoiOverlays;

/** Knows the maps on all drives and draws their layers for the `Plotter`. The `Database` task takes the
 *  mail and scans the drives, the `DatabaseDrawing` task draws one layer after the other. Pages and
 *  screens use tDatabaseProxy; searches read the catalogue themselves:
 *
 *      const tMapReadGuard guard;
 *      for (const tRef<tAT5Library>& map : MapDatabase().Catalogue().atlases) ...
 *
 *  Locks are taken in this order: a view's slot, the read lock, the database's own mutex. */
class tMapDatabase {
 public:
  tMapDatabase();
  ~tMapDatabase();

  // ---- under the read lock
  const tAtlasCatalogue& Catalogue() const { return *catalogue; }
  const tPoiOverlays& Overlays() const { return *overlays; }

  // ---- for any task
  tMapViewSlot& Slot(int window) { return slots[std::clamp(window, 0, kMapViews - 1)]; }
  bool HasAddressData() const { return hasAddressData; }
  void SetRouteObjects(std::vector<tSharedHandle> objects);
  std::vector<tSharedHandle> RouteObjects() const;
  bool AddScanListener(int key, const tMailAddress& listener);

  /** Before either scan waits for the readers, with no lock held: searches stop, and forget the objects
   *  and the map indexes that they remember. */
  tNews<> scanBegins;

  // ---- on the Database task
  /** Opens all maps anew. */
  void Rescan();
  /** Takes over which layers the user shows. */
  void RescanLayers();
  void QueueDrawJob(tLayerOrder order);
  /** One that still waits is answered without being drawn, one that is under way stops early. */
  void CancelDrawJob(const tLayerTicket& ticket);
  [[noreturn]] void Run();

  // ---- on the DatabaseDrawing task
  /** Gives the flags of the layer's tLayerDoneMessage. */
  std::uint8_t Draw(tMapDrawJob& job);
  [[noreturn]] void RunDrawing();

 private:
  static constexpr int kMostScanListeners = 5;

  void OnMail(tMessage& message);
  /** With nobody drawing or reading. */
  void Change(auto change);
  void TellScanState(bool isScanning);
  void RegisterDrawLayers(bool on);
  void ShowNotices();
  /** Null when there is none. It stays the first until it is finished, and can be cancelled. */
  tMapDrawJob* FirstJob() const;
  void FinishFirstJob();

  const std::unique_ptr<tAtlasCatalogue> catalogue;
  const std::unique_ptr<tPoiOverlays> overlays;
  std::array<tMapViewSlot, kMapViews> slots;
  std::atomic<bool> hasAddressData = false;

  // The Database task's own.
  tMailAddress address;
  std::int32_t scanGeneration = 0;
  bool hasShownNotices = false;

  mutable tMutex mutex{tLockRank::Service};
  std::deque<std::unique_ptr<tMapDrawJob>> jobs;
  tEventFlags hasJobs{1};
  std::vector<tSharedHandle> routeObjects;
  tSubscriberList scanListeners{kMostScanListeners};
};

tMapDatabase& MapDatabase();
