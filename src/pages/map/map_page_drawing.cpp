#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "graphics/callout.h"
#include "graphics/graphics.h"
#include "map/plotter/gps_run_drawing.h"
#include "map/plotter/point_drawing.h"
#include "pages/map/exit_box.h"
#include "pages/map/heading_line.h"
#include "pages/map/map_page.h"
#include "pages/map/position_arrow.h"
#include "pages/map/range_rings.h"
#include "services/eventgen/event_generator.h"
#include "services/plotjobs/draw_job_tracker.h"
#include "services/sensors/sonar_member.h"
#include "userdata/settings/recordings.h"

namespace {

constexpr int kNoteFont = 10;

void SetTextColours(tCanvas& canvas, int text, int outline) {
  canvas.SetLogicalColor(kSlotText, text);
  canvas.SetLogicalColor(kSlotTextOutline, outline);
}

/** Where the boat was in a sonar log that plays while the unit's own position stays real. */
void DrawSonarReplayMarker(tCanvas& canvas, const tMapFrame& frame, std::int64_t nowMs) {
  constexpr int kIcon = 10036, kFreshMs = 4000;
  const tSonarSimulator simulator = kSonarSimulator.Load();
  if (!simulator.on || simulator.movesBoat) return;
  auto guard = Guard();
  const tSonarLogPosition log = SonarMember().log;
  const bool isOld = nowMs - SonarMember().logMs > kFreshMs;
  guard.unlock();
  const auto at = frame.ToScreen(tMercatorPoint(log.position));
  if (!log.isValid || !at) return;
  canvas.DrawIcon(*at, kIcon, true);
  if (isOld) DrawDoubt(canvas, *at);
}

void DrawCrosshair(tCanvas& canvas, const tRect& area, tScreenPoint at) {
  constexpr std::uint32_t kDashes = 0x0F;
  if (!area.Contains(at.x, at.y)) return;
  canvas.SetLogicalColor(kSlotLine, kColourMapCursor);
  canvas.SetLogicalColor(kSlotGap, kColourMapCursorGap);
  for (const tScreenPoint edge : {tScreenPoint(at.x, area.top), tScreenPoint(at.x, area.bottom),
                                  tScreenPoint(area.left, at.y), tScreenPoint(area.right, at.y)}) {
    canvas.SetFillPattern(kDashes, 8);
    canvas.DrawLine(at, edge, kLinePatterned2);
  }
}

}  // namespace

void tMapPage::Draw() {
  tCanvas& canvas = Canvas();
  if (!IsInFront()) popupSinceMs.reset(), firstExitMs.reset(), cursor.ReleaseAll();
  canvas.PushState();
  canvas.SelectIconSet(0);
  if (speedometer) {
    speedometer->Draw(canvas, Place(), boat, wording.units);
    boxes.Draw(Place().Shrunk(3));
    return canvas.PopState();
  }
  AskAboutCursor();
  if (plotsWhenSeen) RequestPlot();
  TellShownMap();

  if (layout.isFramed) {
    Paint();
    canvas.DrawBox(layout.area.Shrunk(-2), kBoxInnerFrame);
  }
  const bool hasCursor = state.cursorActive && IsMapAvailable();
  canvas.SetClipRect(layout.area);
  IsMapAvailable() ? DrawMap(canvas) : DrawUnavailable(canvas);
  tRect forBoxes = layout.OpenArea();
  forBoxes.top += DrawNotes(canvas);
  canvas.SetRestingColours();
  boxes.Draw(forBoxes);
  if (hasCursor) DrawCursor(canvas);
  DrawCorners(canvas);

  canvas.SetClipRect(Place());
  statusBar.Draw(canvas, layout,
                 state.cursorActive || boat.hasFix || EventGenerator().listeners.BlinkPhase());
  if (hasCursor) DrawPopup(canvas);
  canvas.PopState();
}

void tMapPage::DrawUnavailable(tCanvas& canvas) {
  const tRect& area = layout.area;
  canvas.SetLogicalColor(kSlotFill, kColourNoMap);
  canvas.DrawBox(area);
  SetTextColours(canvas, kColourMapText, kColourMapTextOutline);
  canvas.SelectFont(kNoteFont);
  canvas.DrawText((area.left + area.right) / 2, (area.top + area.bottom) / 2,
                  JoinLines({state.centre.y > 0 ? Tr("Too far north.") : Tr("Too far south."),
                             Tr("Map not available.")}),
                  kTextCentred | kTextMiddle);
}

void tMapPage::DrawMap(tCanvas& canvas) {
  constexpr int kWidestWithRings = kMercatorPeriod / 100;
  const tMapFrame frame = Frame();
  picture.Draw(canvas, layout.area);
  if (options.rangeRings && scale.worldWidth <= kWidestWithRings && !frame.view.perspective) {
    // They reach into the map from a boat that lies far beside it.
    if (const auto centre =
            frame.FromPicture(frame.view.ProjectSegmentDelta(boat.place, {}).start)) {
      tRangeRings(state.range, wording).Draw(canvas, layout.OpenArea(), *centre);
    }
  }
  DrawSonarReplayMarker(canvas, frame, NowMs());
  DrawBoat(canvas);
  if (frame.view.perspective) return;
  DrawGpsRuns(tRef<tCanvas>(&canvas), frame.view, layout.area, frame.scroll);
}

void tMapPage::DrawBoat(tCanvas& canvas) {
  constexpr int kCourseFont = 2;
  const tMapFrame frame = Frame();
  const bool hasLine = options.headingLineLength > 0;
  SetTextColours(canvas, kColourMapText, kColourMapTextOutline);
  if (hasLine) DrawHeadingLine(canvas, frame, boat, options, wording.units);

  const auto at = frame.ToScreen(boat.place);
  if (!at) return;
  DrawPositionArrow(canvas, frame, *at, boat.heading - frame.view.rotation);
  if (hasLine && (boat.hasFix || EventGenerator().listeners.BlinkPhase())) {
    SetTextColours(canvas, kColourTextOutline, kColourText);
    canvas.SelectFont(kCourseFont);
    canvas.DrawText(*at, IntText(CompassDegrees(boat.course - boat.north)),
                    kTextOutlined | kTextCentred | kTextMiddle);
  }
  if (!boat.hasFix) DrawDoubt(canvas, *at);
}

/** Gives the height that they take at the top of the map. */
int tMapPage::DrawNotes(tCanvas& canvas) {
  if (!layout.title.IsEmpty()) return 0;
  const tMapSeat seat = tMapSeat::At(Place());
  const int lineHeight = tGraphics::GetFontMetrics(kNoteFont).height;
  int height = 0;
  const auto note = [&](const tString& text) {
    canvas.DrawText(layout.area.left + 4, layout.area.top + 2 + height, text, kTextOutlined);
    height += lineHeight;
  };
  canvas.SelectFont(kNoteFont);
  SetTextColours(canvas, kColourText, kColourTextOutline);
  if (seat.pages > 1 && seat.isSelected) {
    note(Tr("Active Map"));
  }
  if (IsMapAvailable() && (DrawJobs().Result(window).flags & kOverZoomed) != 0) {
    note(Tr("Over Zoomed"));
  }
  return height;
}

void tMapPage::DrawCorners(tCanvas& canvas) {
  constexpr int kNorthInset = 50, kCorrectedIcon = 169;
  const tRect map = layout.OpenArea(), &place = Place();
  tScreenPoint corrected(map.right - 9, map.top + 9);
  if (Orientation() != tMapOrientation::NorthUp && IsMapAvailable()) {
    const tScreenPoint centre(map.right - kNorthInset, map.bottom - kNorthInset);
    north.Follow(Frame().view.rotation);
    north.Draw(canvas, centre);
    if (centre.y < place.top + place.Height() / 2) corrected = centre - tScreenPoint(16, 0);
  }
  if (!layout.title.IsEmpty()) corrected = {place.right - 13, place.top + 13};
  canvas.SetClipRect(place);
  if (boat.hasFix && boat.isCorrected) canvas.DrawIcon(corrected, kCorrectedIcon, true);
}

// ---- the cursor

void tMapPage::DrawCursor(tCanvas& canvas) {
  const tMapFrame frame = Frame();
  const tMercatorPoint target = targets.PlaceToTake(state.cursor);
  SetTextColours(canvas, kColourMapText, kColourMapTextOutline);
  gap.DrawLegs(canvas, frame, target);
  gap.DrawPoints(canvas, frame, window);
  DrawCrosshair(canvas, layout.area, cursor.at);
  if (state.mode == tMapMode::FindDistance) {
    canvas.SetLogicalColor(kSlotLine, kColourMeasure);
    frame.DrawSegment(canvas, state.originPicked ? state.origin : boat.place, target, kLine3);
  }
  DrawTarget(canvas);
}

void tMapPage::DrawTarget(tCanvas& canvas) {
  constexpr int kDotRadius = 3, kRingRadius = 5;
  const tMapFrame frame = Frame();
  if (const auto ring =
          targets.runPoint ? frame.ToScreen(targets.runPoint->position) : std::nullopt)
    canvas.DrawCircle(ring->x, ring->y, kRingRadius);
  canvas.SetLogicalColor(kSlotIconOutline, kColourHighlight);
  if (targets.feature) return DrawMapObject(canvas, frame, window, targets.feature->object, true);

  const auto at =
      frame.ToScreen(targets.icon ? targets.icon->place : targets.PlaceToTake(state.cursor));
  if (!at) return;
  if (targets.waypoint) {
    tWaypointMarker(layers, frame.view).Draw(canvas, *at, targets.waypoint->waypoint, true);
  } else if (targets.radarTarget) {
    const tRadarTargetLabel& label = targets.radarTarget->label;
    DrawTargetMarker(canvas, *at, label.name, label.symbol, true);
  } else if (targets.trail || targets.icon) {
    canvas.SetLogicalColor(kSlotFill, kColourHighlight);
    canvas.DrawCircle(at->x, at->y, kDotRadius, kDisc);
  }
}

bool tMapPage::IsPopupDue() {
  constexpr int kShownMs = 8000;
  if (!IsInFront()) return false;
  if (state.mode == tMapMode::FindDistance) return true;
  // Of a bare place it tells only when the keys have rested.
  if (!options.popupInformation || !(targets.TellsAnything() || ShowsHelp())) return false;
  if (!popupSinceMs) {
    popupSinceMs = NowMs();
    StartTimer(kShownMs);
  }
  return NowMs() - *popupSinceMs < kShownMs;
}

void tMapPage::DrawPopup(tCanvas& canvas) {
  constexpr int kOffCursor = 20;
  const auto& feature = targets.feature;
  if (feature && feature->exit) {
    return DrawExitBox(canvas, layout.OpenArea(), cursor.at, *feature->exit, wayText);
  }
  if (!IsPopupDue()) return;
  tString name = targets.Name();
  name.ReplaceUnit('\r', ' ');
  DrawTextCallout(tRef<tCanvas>(&canvas), JoinLines({name, wayText, targets.height}),
                  tRect::At(cursor.at, {1, 1}).Shrunk(-kOffCursor));
}
