#pragma once

#include <vector>

#include "map/database/map_label.h"
#include "pages/map/map_frame.h"
#include "pages/map/trail_tail.h"

/** What a map area is to show. */
struct tMapAim {
  tMercatorPoint centre;
  /** The pixel of the area at which `centre` lies, and about which the map turns. */
  tScreenPoint anchor;
  int worldWidth = 100;  // of the area
  int rotation = 0;
  bool isPerspective = false;
  /** How the centre moves on: map metres a second, and radians. */
  double speed = 0, course = 0;
  /** The user waits for this view: a picture of another one is not worth finishing. */
  bool isUrgent = false;
  bool showsTrail = false;

  /** The view of a picture that has the area `inset` from its corner. */
  tViewTransform View(tSize area, tSize picture, tScreenPoint inset) const;
};

/** The picture of one map window. The plotter draws it a little larger than the area, so that a boat
 *  under way only shifts it; a new one is asked for when its edge comes near, when scale or rotation
 *  change, or when what it shows is out of date. Until that is there the old one stays.
 *
 *  Belongs to a page, which hands the plot events on. */
class tMapPicture {
 public:
  explicit tMapPicture(int window) : window(window) {}

  /** Before each first Request after the page has been laid out anew. Forgets the picture. */
  void Begin(tSize area);
  /** Gives the surface back. */
  void End();

  /** Shifts the picture, and orders a new one when it must. */
  void Request(const tMapAim& wish);
  /** A request could not be served then: make it again after a plot event. */
  bool IsWanted() const { return isWanted; }
  /** The next request brings a new picture. After Forget the area is empty until then. */
  void Outdate();
  void Forget();

  void OnPart();
  /** True when this was the picture that was waited for. */
  bool OnDone();
  void OnIdle();

  bool IsAwaited() const { return job && job->isAwaited; }
  /** It is there, and none is to follow. */
  bool IsSettled() const { return isValid && !IsAwaited() && !isDirty; }
  std::int64_t AgeMs() const;

  tMapFrame Frame(const tRect& area) const { return {shown, scroll, area}; }
  const tSharedHandle& Surface() const { return surface; }
  void Draw(tCanvas& canvas, const tRect& area) const;
  void FollowBoat(const tBoat& boat);

 private:
  struct tJob {
    int number = 0;
    tViewTransform view;
    bool isAwaited = true;
    bool isForgotten = false;
  };

  tSize SurfaceSize() const;
  bool MakeSurface();
  tViewTransform NextView() const;
  /** Where the area lies in a picture; nothing when it is far from it. */
  std::optional<tScreenPoint> ScrollIn(const tViewTransform& view) const;
  bool Serves(const tViewTransform& view) const;
  bool IsMostlyGone() const;
  void Show(const tViewTransform& view);
  void Submit();
  void DrawLabels(tCanvas& canvas, const tRect& area) const;

  const int window;
  tSize areaSize, margins;
  tSharedHandle surface;
  tMapAim aim;

  tViewTransform shown;
  tScreenPoint scroll;
  bool isValid = false;  // the surface holds `shown`
  /** The symbols and names of a tilted `shown`, which stand upright on it. */
  std::vector<tLabelQueueEntry> labels;
  bool isDirty = true;
  bool isWanted = false;
  bool isFree = false;  // no job has the surface
  std::optional<tJob> job;

  std::int64_t submittedMs = 0;
  int expectedMs = 1000;  // from order to picture
  std::optional<tTrailTail> tail;
};
