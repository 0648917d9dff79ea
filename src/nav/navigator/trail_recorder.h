#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "core/text/language.h"
#include "nav/gps/gps_fix.h"
#include "nav/navigator/straight_run.h"
#include "services/plotjobs/plot_request.h"
#include "userdata/settings/trail_recording.h"
#include "userdata/trail_points.h"

/** Makes the points of the active trail from where the boat is. Settings are put to work by saving
 *  them (userdata/settings/trail_recording.h). For any task. */
class tTrailRecorder final : public tTrailPen {
 public:
  /** Not `connected`: nobody knows how the boat came here from its last position. */
  void AddFix(const tGpsFix& fix, bool connected);

  void Apply(const tTrailRecording& wanted);
  /** Goes on with another trail; without one, or when it is gone, with a new one. */
  void Select(int trail);
  /** Takes away trails that were made for recording and never got a point, and goes on with the last
   *  one. Its line leads on to where the boat was when the power was cut. */
  void Resume();
  /** The first trail is made before the user has chosen his language, and named anew when he does. To
   *  be called before the unit speaks the new one. Later a trail with points keeps the name by which
   *  he knows it, and one that he has named always does. */
  void NameIn(tLanguage language);
  /** The trail then leads to where the boat is, also on a straight course. Recording goes on. */
  void Finish();

  int ActiveTrail() const;
  /** Whether this is the active one, and recording is on. */
  bool Extends(int which) const;
  /** The map page joins it to the boat. */
  struct tEnd {
    std::optional<tMercatorPoint> point;  // the last one that pictures have
    bool isConnected = false;             // to where the boat is
  };
  tEnd End() const;

  // ---- tTrailPen
  void HoldPoints() override;
  void DrawPoints(const tPlotRequest* picture) override;

 private:
  /** The real boat and the simulated one each go on in a trail of their own. */
  void FindOwn(bool isSimulated, bool wasSailing);
  bool IsDue(const tLatLon& here, double course) const;
  void Store(tLatLon here, bool isConnected);
  /** Where she swings at her anchor, or does not get on: all her turns there would soon fill her trail. */
  bool IsAnchorage(const tLatLon& here) const;
  void StoreSwings();
  void SetUnstored(const std::optional<tLatLon>& here);
  /** The last position becomes a point, so that the line ends where the boat was seen last. */
  void EndLine();
  void Flush(const tPlotRequest* picture = nullptr);

  tTrailRecording settings;
  bool isLanguageChosen = true;
  int trail = kNoItem;
  tBoatTrails own;

  std::optional<tLatLon> unstored;  // last position while it is no point
  tLatLon stored;                   // last point, and what belongs to it
  tStraightRun run;                 // since then
  std::int64_t storedMs = 0;
  bool isJoined = false;
  bool beginsLine = true;

  std::vector<tMercatorPoint> lately;  // the last points but for the swings
  tTrailPoints swings;                 // the last ones, until she leaves
  tTrailPoints waiting;
  bool holdsPoints = false;  // a picture is being drawn
  std::optional<tMercatorPoint> end;
};
