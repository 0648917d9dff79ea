#include "map/search/start.h"

#include "kernel/component_server.h"
#include "map/database/database_mail.h"
#include "map/database/map_database.h"
#include "map/database/search/house_numbers.h"
#include "map/search/cursor_questions.h"
#include "map/search/names/name_index.h"
#include "map/search/objects/map_object.h"
#include "map/search/search_bridge.h"
#include "map/search/user/shown_route.h"
#include "nav/map_search.h"
#include "nav/navigator/navigator.h"
#include "services/eventgen/event_generator.h"

namespace {

struct tWorkMessage : tMessageOf<tComponent::DataSearch, 0> {
  explicit tWorkMessage(std::function<void()> work) : work(std::move(work)) {}
  std::function<void()> work;
};

class tSearchForNavigation : public tMapSearch {
  void MarkDestination() override { UpdateRouteObjects(); }
  bool HasStreets() const override { return kStreetIndex.Count() > 0; }
  bool HasAddresses() const override { return MapDatabase().HasAddressData(); }
  bool RequestTrailRoute(int trail, int room) override {
    // Without the stretch since the last turn, the way back could begin across land.
    Navigator().trail.Finish();
    return SearchBridge().RequestTrailPoints(trail, room);
  }
  std::vector<tMercatorPoint> TakeTrailRoute() override {
    return SearchBridge().trailPoints.Take().value_or(std::vector<tMercatorPoint>());
  }
};

class tCustomsOfIndex : public tStreetCustoms {
  bool NumberFollowsStreet(const tString& street) override {
    constexpr std::uint32_t kNumberFollows = 0x2;
    return LookupIndexFlags(street) & kNumberFollows;
  }
};

void UpdateRouteObjectsAndNotify() {
  if (UpdateRouteObjects()) EventGenerator().PostEvent(kMapContentEvent);
}

}  // namespace

bool PostSearchWork(std::function<void()> work) {
  const tMailAddress task = tComponentServer::Lookup(tComponent::DataSearch).address;
  return Post<tWorkMessage>(task, std::move(work)) == kDone;
}

void StartMapSearch() {
  static tCursorQuestions& cursor = *new tCursorQuestions;
  static tSearchForNavigation& navigation = *new tSearchForNavigation;
  static tCustomsOfIndex& customs = *new tCustomsOfIndex;
  SetCursorSearch(&cursor);
  SetMapSearch(&navigation);
  SetStreetCustoms(&customs);

  // A scan waits for all who read the maps. The other searches are short, and run to their end.
  MapDatabase().scanBegins.Listen([] {
    cursor.Hurry();
    SearchBridge().places.Hurry();
    SearchBridge().names.Hurry();
    ForgetMapObjects();
  });
  tStartUp& startUp = EventGenerator().startUp;
  startUp.Add({tStartUpStep::Settings, {tComponent::DataStorage}, {}, ResetMapViewModes});
  startUp.Add({tStartUpStep::Search, {tComponent::DataSearch}, {tStartUpStep::Settings}, [] {
                 PostSearchWork(UpdateRouteObjectsAndNotify);
               }});
}

void DataSearchMain() {
  const tRef<tMailbox> mailbox = MakeRef<tMailbox>();
  MapDatabase().AddScanListener(static_cast<int>(tComponent::DataSearch), mailbox->Address());
  tComponentServer::Register(tComponent::DataSearch, {mailbox->Address(), {3, 0, 0}});
  for (;;) {
    mailbox->WaitForMail();
    const tRef<tMessage> message = mailbox->GetMail();
    if (const auto* order = dynamic_cast<tWorkMessage*>(message.Get())) order->work();
    // Cards have changed, or the settings are as new.
    const auto* scan = dynamic_cast<tScanStateMessage*>(message.Get());
    if (scan && !scan->isScanning) UpdateRouteObjectsAndNotify();
  }
}
