#pragma once

#include "pages/map/steering_ring.h"
#include "pages/map/trail_tail.h"
#include "ui/toolkit/window.h"

/** Leads the user along the leg: a compass ring, and in it the leg as a highway over the boat's trail.
 *  The zoom keys set how wide that is, and with it the off-course alarm. */
class tSteeringPage : public tWindow {
 public:
  explicit tSteeringPage(const tWindowOrder& order);

  void Open() override;
  void OnDataChanged() override;
  void OnHide() override;
  void OnTimer(int event) override;
  void RegisterKeyRepeat() override;
  void BuildPageMenu() override;
  void OnZoomIn(bool pressed) override;
  void OnZoomOut(bool pressed) override;
  void Draw() override;

 private:
  struct tMoment {
    tBoat boat;
    tSteeringData data;
    tString destination;
    bool hasTrack = false;
  };

  /** What is shown changes when its picture has come, so that the two belong together. */
  void Update();
  void Restart();
  void OnPlotDone();
  void ChangeLimit(std::optional<double> (*next)(double));
  void DrawCaption(tCanvas& canvas);

  tUnitSettings units;
  tSteeringRing ring;
  tMoment shown, coming;

  tSharedHandle picture;
  bool isPictureValid = false, isPictureOld = true;
  bool isFree = false;  // no job has the picture
  bool wantsUpdate = false;
  std::optional<int> job;
};
