#include "pages/map/steering_page.h"

#include "core/text/translate.h"
#include "graphics/graphics.h"
#include "host/device_key.h"
#include "map/plotter/trail_layer.h"
#include "nav/present.h"
#include "pages/map/position_arrow.h"
#include "services/eventgen/event_generator.h"
#include "services/plotjobs/draw_job_tracker.h"
#include "ui/toolkit/menu_item_names.h"
#include "ui/toolkit/shell.h"
#include "userdata/settings/gps_alarms.h"
#include "userdata/settings/nav_destination.h"

namespace {

/** Nothing but the trail is to be drawn under the ring. */
void SetUpMapWindow() {
  tMapLayers layers = kMapLayers.Load(kSteeringMapWindow);
  layers.waypoints = layers.icons = layers.routes = layers.grid = layers.trailsOnPictures = false;
  layers.trails = true;
  kMapLayers.Save(layers, kSteeringMapWindow);
  tMapData data = kMapData.Load(kSteeringMapWindow);
  data.detail = 0;
  data.outlines = false;
  kMapData.Save(data, kSteeringMapWindow);
}

bool AreSame(const std::optional<tViewTransform>& a, const std::optional<tViewTransform>& b) {
  return a && b && a->origin == b->origin && a->farCorner == b->farCorner &&
         a->rotation == b->rotation;
}

}  // namespace

tSteeringPage::tSteeringPage(const tWindowOrder& order) : tWindow(order) {
  events = {kBlinkEvent,      kNavigationEvent, kUserDataEvent,
            kMapContentEvent, kPlotDoneEvent,   kPlotIdleEvent};
}

void tSteeringPage::Open() { DrawJobs().Hold(); }

void tSteeringPage::OnHide() {
  if (job) DrawJobs().Cancel(*job, picture);
  DrawJobs().Release();
  picture = {};
}

void tSteeringPage::OnDataChanged() {
  units = kUnitSettings.Load();
  SetUpMapWindow();
  const int before = ring.radius;
  ring = tSteeringRing(Place());
  const int width = ring.Inside().Width();
  if (!picture || ring.radius != before) picture = tGraphics::CreateSurface({width, width});
  Restart();
}

void tSteeringPage::Restart() {
  job.reset();
  isFree = DrawJobs().IsReady();
  isPictureValid = false;
  Update();
}

void tSteeringPage::OnTimer(int event) {
  switch (event) {
    case kUserDataEvent:
    case kMapContentEvent:
      isPictureOld = true;
      [[fallthrough]];
    case kNavigationEvent:
      return Update();
    case kPlotDoneEvent:
      return OnPlotDone();
    case kPlotIdleEvent:
      isFree = !job;
      if (wantsUpdate) Update();
  }
}

void tSteeringPage::Update() {
  constexpr int kLongestName = 20;
  wantsUpdate = true;
  if (job) return;
  const tNavDestination to = kNavDestination.Load();
  const int width = ring.Inside().Width();
  coming = {tBoat::Now(),
            tSteeringData(PresentNow(), kGpsAlarmSettings.Load().offCourseLimit, width, units),
            ShownName(to.name), !to.isAnchor && !to.isManOverboard};
  coming.destination.Truncate(kLongestName);
  SetTitle(Tr("Steering") + (coming.boat.isSimulated ? " - " + Tr("Simulating") : ""));

  if (!coming.data.view || !picture) isPictureValid = false;
  const bool isPictureRight =
      isPictureValid && !isPictureOld && AreSame(coming.data.view, shown.data.view);
  if (!isPictureValid || isPictureRight) shown = coming;
  if (isPictureRight || !coming.data.view || !picture) wantsUpdate = false;
  if (!wantsUpdate || !isFree) return;

  wantsUpdate = isFree = isPictureOld = false;
  job = DrawJobs().Submit({.window = kSteeringMapWindow,
                           .surface = picture,
                           .secondSurface = {},
                           .view = *coming.data.view,
                           .background = kColourNone,
                           .area = {width, width},
                           .showsTrail = true});
}

void tSteeringPage::OnPlotDone() {
  if (!job || !DrawJobs().IsDone(*job)) return;
  job.reset();
  shown = coming;
  isPictureValid = true;
  tTrailTail tail;
  tail.Restart();
  tail.Follow(shown.boat, picture, *shown.data.view);
}

// ---- keys

void tSteeringPage::RegisterKeyRepeat() {
  tWindow::RegisterKeyRepeat();
  for (const tDeviceKey key : {tDeviceKey::ZoomOut, tDeviceKey::ZoomIn}) {
    Shell().SetKeyRepeat(*this, static_cast<int>(key), 200);
  }
}

void tSteeringPage::BuildPageMenu() {
  int order = 200;
  for (const int item : {kRoutePlanningItem, kCancelNavigationItem, kGpsAlarmsItem}) {
    Shell().AddPageMenuItem({kMenuItemWindow, item}, order++);
  }
}

void tSteeringPage::OnZoomIn(bool pressed) {
  if (pressed) ChangeLimit(NarrowerLimit);
}

void tSteeringPage::OnZoomOut(bool pressed) {
  if (pressed) ChangeLimit(WiderLimit);
}

void tSteeringPage::ChangeLimit(std::optional<double> (*next)(double)) {
  tGpsAlarmSettings alarms = kGpsAlarmSettings.Load();
  const auto limit = next(units.Distance().Shown(alarms.offCourseLimit));
  if (!limit) return BeepOnce();
  alarms.offCourseLimit = units.Distance().Stored(*limit);
  kGpsAlarmSettings.Save(alarms);
  Restart();
  RequestRedraw();
}

// ---- drawing

void tSteeringPage::Draw() {
  Paint();
  tCanvas& canvas = Canvas();
  const tRect ground = Content().Shrunk(1), inside = ring.Inside();
  canvas.PushState();
  canvas.SelectIconSet(0);
  canvas.SetLogicalColor(kSlotFill, kColourSteeringGround);
  canvas.DrawBox(ground);

  // Without a fix the way ahead is that of the last one, and blinks as all readings do that are old.
  tSteeringData data = shown.data;
  if (!shown.boat.hasFix && !EventGenerator().listeners.BlinkPhase()) data.leg.reset();

  canvas.SetClipRect(inside.And(ground));
  ring.DrawGround(canvas, data, shown.hasTrack);
  if (isPictureValid) {
    canvas.DrawSurface({inside.left, inside.top}, picture, {}, {inside.Width(), inside.Height()},
                       true);
  }
  ring.DrawHighway(canvas, data, shown.hasTrack);
  canvas.SetClipRect(ground);
  ring.Draw(canvas, data);
  DrawPositionArrow(canvas, ring.centre, 0);
  if (!shown.boat.hasFix) DrawDoubt(canvas, ring.centre);
  if (shown.data.leg) DrawCaption(canvas);
  canvas.PopState();
}

void tSteeringPage::DrawCaption(tCanvas& canvas) {
  constexpr int kFont = 13;
  tString lines;
  tSize size;
  tGraphics::WrapText(kFont, Tr("Going To") + " " + shown.destination, Content().Width() - 2, lines,
                      size);
  canvas.SetLogicalColor(kSlotText, kColourText);
  canvas.SelectFont(kFont);
  canvas.DrawText(ring.centre.x, std::min(ring.captionY, Content().bottom - 1), lines,
                  kTextCentred | kTextBottom);
}
