#pragma once

#include <optional>
#include <vector>

#include "userdata/numbered_list.h"
#include "userdata/trail_points.h"
#include "userdata/trail_style.h"

class tMemoryStream;
class tStoredObjects;

/** The trails, under ids of 0 to 99, sorted by name in lists. The id of a deleted trail is given
 * out again at once. Changes show at once and are kept with SaveTrail, or within a minute. */
class tTrailList {
 public:
  static constexpr int kLimit = 100;
  static constexpr int kPointLimit = 10000;
  static constexpr int kUsualMaxPoints = 2000;

  int GetTrailLimit() const { return kLimit; }
  int GetTrailCount() const;
  /** The id at a position of the list; kNoItem behind its end. */
  int GetTrailAt(int position) const;
  /** Where the trail stands in the list; kNoItem when there is no such trail. */
  int GetTrailIndex(int id) const;

  /** kStorageFull, or kRefused when there are 100 already. */
  tStoreResult AddTrail(int& id);
  void DeleteTrail(int id);
  void DeleteAllTrails();
  tStoreResult SaveTrail(int id);

  /** Empty when there is no such trail. */
  tString GetTrailName(int id) const;
  tStoreResult SetTrailName(int id, const tString& name);
  /** "Trail" and the lowest free number. */
  tString GetDefaultTrailName() const;

  bool GetTrailVisible(int id) const;
  void SetTrailVisible(int id, bool visible);
  /** The usual style when there is no such trail. */
  tTrailStyle GetTrailStyle(int id) const;
  void SetTrailStyle(int id, const tTrailStyle& style);

  int GetTrailPointCount(int id) const;
  /** The points from `first` on: any number at once. Nothing when they pass the trail's end. */
  std::optional<tTrailPoints> GetTrailPoints(int id, int first, int count) const;
  /** The next points, from `next` on, that may have a line into a place; the first of them is the last
   *  one before. `next` then stands behind them. Nothing when no more come near. As in a view, the
   *  place counts from its `origin`. */
  std::optional<tTrailPoints> FindTrailPoints(int id, int& next, const tMercatorPoint& origin,
                                              const tMercatorRect& place) const;
  /** The oldest points go when the trail has reached its maximum. */
  tStoreResult AppendTrailPoints(int id, const tTrailPoints& points);
  int GetTrailMaxPoints(int id) const;
  /** At most 10,000. Takes the oldest points away at once when there are more. */
  void SetTrailMaxPoints(int id, int maximum);

 protected:
  explicit tTrailList(tStoredObjects& objects) : objects(objects) {}

  /** The trail comes before its points, and those in their order. */
  void LoadTrail(int id, tMemoryStream& body);
  void LoadTrailPoints(int id, int part, tMemoryStream& body);
  void FinishTrails();
  bool SaveTrails();
  void ForgetTrails();

 private:
  /** An object that holds points of a trail. All but the last one of a trail are full. */
  struct tChunk {
    int part;
    int points;
  };
  struct tHead {
    tString name;
    tTrailStyle style;
    bool visible = true;
    int maxPoints = kUsualMaxPoints;
    int firstPart = 0;  // the oldest object in use,
    int skipped = 0;    // and how many of its points have gone: they stay until all have

    void Fields(auto& record) {
      record.Text(name).Part(style).Bool(visible).Int32(maxPoints, firstPart, skipped);
    }
  };
  struct tTrail : tHead {
    tTrailPoints track;
    std::vector<tChunk> chunks;
    bool changed = false;  // since it was saved

    int Count() const { return track.Count() - skipped; }
    tTrailPoints Part(int first, int count) const;
    /** Takes the oldest points away that are more than the maximum. */
    void Trim();
  };
  tStoreResult Save(int id, tTrail& trail);
  bool SavePoints(int id, tTrail& trail);
  bool SaveHead(int id, tTrail& trail);

  tStoredObjects& objects;
  tNumberedList<tTrail, kLimit> trails;
};
