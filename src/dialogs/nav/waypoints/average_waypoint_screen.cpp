#include "dialogs/nav/waypoints/average_waypoint_screen.h"

#include <cmath>
#include <deque>
#include <utility>

#include "core/geo/rounding.h"
#include "core/geo/view_transform.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "dialogs/nav/common/new_waypoint.h"
#include "dialogs/nav/common/position_entries.h"
#include "dialogs/nav/waypoints/edit_waypoint_screen.h"
#include "dialogs/nav/waypoints/position_average.h"
#include "graphics/colours.h"
#include "nav/gps/gps_settings.h"
#include "nav/present.h"
#include "ui/toolkit/notices.h"
#include "ui/toolkit/popup.h"
#include "ui/toolkit/system_event.h"
#include "ui/toolkit/window_names.h"

namespace {

using enum tControlKind;
enum { kSave, kTitle, kCount, kCountCaption, kMean1, kMean2, kMean3 };

// clang-format off
constexpr tControlTemplate kControls[] = {
    {Title, kTitle, {}, "Average Waypoint"},
    {PushButton, kSave, {296, 48, 137, 33}, "Save",
     "Saves the averaged position as a new waypoint."},
    {Label, kMean1, {296, 112, 193, 25}, "", "", {}, 0, 29},
    {Label, kMean2, {296, 136, 193, 25}, "", "", {}, 0, 29},
    {Label, kMean3, {296, 160, 193, 25}, "", "", {}, 0, 29},
    {Label, kCountCaption, {296, 224, 193, 25}, "Points Taken"},
    {Label, kCount, {296, 248, 137, 25}},
};
// clang-format on

/** A tenth of a statute mile on so many pixels. */
constexpr double kPlotMetres = 160.9344;
constexpr int kPlotPixels = 301;
constexpr std::size_t kMostPlotted = 3600;

class tAverageWaypointScreen : public tWindow {
 public:
  tAverageWaypointScreen(tWindow& parent, const tCategoryChoice& choice)
      : tWindow(tRef<tWindow>(&parent), kAverageWaypointDialog, tSize{505, 281}), choice(choice) {
    events = {kNavigationEvent, kGpsSecondEvent};
  }

  void BuildControls() override { CreateControls(kControls); }

  void Open() override {
    // A pinned position would be averaged with itself.
    pinning = kPositionPinning.Load();
    kPositionPinning.Save({false});
  }

  void OnHide() override { kPositionPinning.Save(pinning); }

  void OnDataChanged() override {
    const auto mean = average.Position();
    ShowPositionLines(*this, {kMean1, kMean2, kMean3},
                      mean ? std::optional(tLatLon(*mean)) : std::nullopt);
    Control(kCount).SetLabel(IntText(average.Count()));
  }

  void OnTimer(int event) override {
    // A fix that is the same as the last one is no news, but it counts.
    const bool isNews = event == kNavigationEvent;
    if (std::exchange(hadNews, isNews) && !isNews) return;
    const tGpsFix fix = PresentNow().nav.fix;
    average.Add(fix);
    if (!fix.valid) return;
    const tMercatorPoint point(fix.Position());
    if (track.empty() || track.back() != point) track.push_back(point);
    if (track.size() > kMostPlotted) track.pop_front();
    OnDataChanged();
  }

  void OnControlActivated(int) override {
    const auto mean = average.Position();
    if (!mean) return ShowError(*this, Tr("No points have been taken."));
    Close();
    tWaypoint waypoint = NewWaypoint(*mean);
    waypoint.altitude = average.Altitude().value_or(tWaypoint::kNoAltitude);
    EditNewWaypoint(*this, waypoint, choice);
  }

  void Draw() override {
    Paint();
    const tRect frame = tRect::At({Place().left + 20, Place().top + 43}, {260, 220});
    const tScreenPoint middle((frame.left + frame.right) / 2, (frame.top + frame.bottom) / 2);
    Canvas().PushState();
    Canvas().SetLogicalColor(kSlotFill, kColourPage);
    Canvas().DrawBox(frame, kBoxSunken);
    Canvas().SetClipRect(frame.Shrunk(2));
    if (const auto mean = average.Position()) DrawTrack(*mean, middle);
    Canvas().DrawIcon(middle, tWaypoint::kDefaultSymbol, true);
    Canvas().PopState();
    DrawControls();
  }

 private:
  void DrawTrack(const tMercatorPoint& mean, tScreenPoint middle) {
    const int half = RoundToInt32(kPlotMetres / std::cos(tLatLon(mean).lat) / 2);
    const tViewTransform plot({mean.y - half, tMercatorPoint::Wrapped(mean.x - half)},
                              {mean.y + half, tMercatorPoint::Wrapped(mean.x + half)},
                              {kPlotPixels, kPlotPixels}, 0, mean);
    const tScreenPoint corner = middle - tScreenPoint(kPlotPixels / 2, kPlotPixels / 2);
    Canvas().SetLogicalColor(kSlotLine, kColourNewTrail);
    for (std::size_t i = 1; i < track.size(); ++i) {
      if (const auto line = plot.ProjectSegment(track[i - 1], track[i])) {
        Canvas().DrawLine(corner + line->start, corner + line->end, kLine2);
      }
    }
  }

  const tCategoryChoice choice;
  tPositionPinning pinning;
  tPositionAverage average;
  bool hadNews = false;  // in this second
  std::deque<tMercatorPoint> track;
};

}  // namespace

void AverageWaypoint(tWindow& parent, const tCategoryChoice& choice) {
  OpenPopup<tAverageWaypointScreen>(parent, choice);
}
