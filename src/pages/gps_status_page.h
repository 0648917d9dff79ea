#pragma once

#include <vector>

#include "nav/gps/gps_fix.h"
#include "pages/shown_satellites.h"
#include "ui/toolkit/window.h"
#include "ui/toolkit/window_names.h"

/** What the receiver hears: the sky with its satellites, how strong each one is, and how good the
 *  fix is that they give. A page, and the same as a dialog over the whole screen. */
class tGpsStatusPage : public tWindow {
 public:
  static constexpr tWindowKey kPage{kSatellitesPage};
  static constexpr tWindowKey kDialog{kSatellitesDialog};

  explicit tGpsStatusPage(const tWindowOrder& order);

  void OnUp(bool pressed) override;
  void OnDown(bool pressed) override;
  void OnRight(bool pressed) override;
  void OnExit(bool pressed) override;
  void BuildPageMenu() override;
  void Open() override;
  void Draw() override;

 private:
  void DrawReception(const tGpsFix& fix, const std::vector<tShownSatellite>& satellites);
  void DrawSky();
  void DrawLamps(const tGpsFix& fix);
  void DrawInSky(const tShownSatellite& satellite);
  void DrawSignal(const tShownSatellite& satellite, int place);
  void DrawCorrections(tDifferentialMode mode);
  void DrawNotice(const tString& text);
  /** On the screen, for a place on the page's own picture, which lies in its middle. */
  tScreenPoint At(tScreenPoint onPicture) const;

  // The third press leads on to a screen about the same.
  int downAndRightPresses = 0;
  int upPresses = 0;
};
