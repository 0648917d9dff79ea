#include "userdata/trail_list.h"

#include <algorithm>
#include <mutex>

#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "core/trace.h"
#include "userdata/stored_objects.h"
#include "userdata/trail_packing.h"

namespace {
/** The most points in one object, however well they pack: what is trimmed stays with its object. */
constexpr int kChunkPoints = 4000;

tObjectKey KeyOf(int id) { return {tDSType::TrailHeader, static_cast<std::int16_t>(id)}; }
tObjectKey KeyOf(int id, int part) {
  return {tDSType::TrailChunk, static_cast<std::int16_t>(id), part};
}
}  // namespace

void tTrailList::tTrail::Trim() { skipped += std::max(0, Count() - maxPoints); }

tTrailPoints tTrailList::tTrail::Part(int first, int count) const {
  const int from = skipped + first, end = from + count;
  return {{track.points.begin() + from, track.points.begin() + end},
          {track.connected.begin() + from, track.connected.begin() + end}};
}

int tTrailList::GetTrailCount() const {
  std::lock_guard lock(objects.mutex);
  return trails.Count();
}

int tTrailList::GetTrailAt(int position) const {
  std::lock_guard lock(objects.mutex);
  return trails.At(position);
}

int tTrailList::GetTrailIndex(int id) const {
  std::lock_guard lock(objects.mutex);
  return trails.PositionOf(id);
}

tStoreResult tTrailList::AddTrail(int& id) {
  std::lock_guard lock(objects.mutex);
  id = trails.FreeId();
  if (id == kNoItem) return kRefused;
  const tTrail trail;
  if (!objects.PutRecord(KeyOf(id), trail)) {
    id = kNoItem;
    return objects.Refusal();
  }
  trails.Put(id, trail);
  return kStored;
}

void tTrailList::DeleteTrail(int id) {
  std::lock_guard lock(objects.mutex);
  if (!trails.Find(id)) return;
  trails.Erase(id);
  objects.Remove(KeyOf(id));
  objects.RemoveItem(tDSType::TrailChunk, id);
}

void tTrailList::DeleteAllTrails() {
  std::lock_guard lock(objects.mutex);
  trails.Clear();
  objects.RemoveAll(tDSType::TrailHeader);
  objects.RemoveAll(tDSType::TrailChunk);
}

tStoreResult tTrailList::SaveTrail(int id) {
  std::lock_guard lock(objects.mutex);
  tTrail* trail = trails.Find(id);
  return trail ? Save(id, *trail) : kRefused;
}

/** Points first, then the head that counts on them, then what it has stopped using goes: whenever
 *  that is cut short, the flash holds a whole trail. */
tStoreResult tTrailList::Save(int id, tTrail& trail) {
  if (!SavePoints(id, trail) || !SaveHead(id, trail)) return objects.Refusal();
  trail.changed = false;
  return kStored;
}

bool tTrailList::SavePoints(int id, tTrail& trail) {
  int first = 0;
  for (const tChunk& chunk : trail.chunks) first += chunk.points;
  int part = trail.firstPart;
  if (!trail.chunks.empty()) {  // the last object may have room for more
    first -= trail.chunks.back().points;
    part = trail.chunks.back().part;
  }
  while (first < trail.track.Count()) {
    const tPackedTrail packed =
        PackTrail(trail.track, first, kChunkPoints, tStoredObjects::kLongestBody);
    if (!objects.Put(KeyOf(id, part), packed.bytes)) return false;
    if (trail.chunks.empty() || trail.chunks.back().part != part) trail.chunks.push_back({part, 0});
    trail.chunks.back().points = packed.points;
    first += packed.points;
    ++part;
  }
  return true;
}

bool tTrailList::SaveHead(int id, tTrail& trail) {
  tHead head = trail;
  std::size_t dead = 0;
  int deadPoints = 0;
  while (dead + 1 < trail.chunks.size() && head.skipped >= trail.chunks[dead].points) {
    head.skipped -= trail.chunks[dead].points;
    deadPoints += trail.chunks[dead].points;
    ++dead;
  }
  if (!trail.chunks.empty()) head.firstPart = trail.chunks[dead].part;
  if (!objects.PutRecord(KeyOf(id), head)) return false;

  for (std::size_t i = 0; i < dead; ++i) objects.Remove(KeyOf(id, trail.chunks[i].part));
  static_cast<tHead&>(trail) = head;
  trail.chunks.erase(trail.chunks.begin(), trail.chunks.begin() + dead);
  trail.track.points.erase(trail.track.points.begin(), trail.track.points.begin() + deadPoints);
  trail.track.connected.erase(trail.track.connected.begin(),
                              trail.track.connected.begin() + deadPoints);
  return true;
}

tString tTrailList::GetTrailName(int id) const {
  std::lock_guard lock(objects.mutex);
  const tTrail* trail = trails.Find(id);
  return trail ? trail->name : tString();
}

tStoreResult tTrailList::SetTrailName(int id, const tString& name) {
  std::lock_guard lock(objects.mutex);
  const tTrail* trail = trails.Find(id);
  if (!trail) return kRefused;
  tTrail renamed = *trail;
  renamed.name = name;
  if (!SaveHead(id, renamed)) return objects.Refusal();
  trails.Put(id, std::move(renamed));
  return kStored;
}

tString tTrailList::GetDefaultTrailName() const {
  std::lock_guard lock(objects.mutex);
  const tString word = Tr("Trail") + " ";
  return trails.FreeName([&](int number) { return word + IntText(number); });
}

bool tTrailList::GetTrailVisible(int id) const {
  std::lock_guard lock(objects.mutex);
  const tTrail* trail = trails.Find(id);
  return trail && trail->visible;
}

void tTrailList::SetTrailVisible(int id, bool visible) {
  std::lock_guard lock(objects.mutex);
  tTrail* trail = trails.Find(id);
  if (!trail) return;
  trail->visible = visible;
  trail->changed = true;
}

tTrailStyle tTrailList::GetTrailStyle(int id) const {
  std::lock_guard lock(objects.mutex);
  const tTrail* trail = trails.Find(id);
  return trail ? trail->style : tTrailStyle();
}

void tTrailList::SetTrailStyle(int id, const tTrailStyle& style) {
  std::lock_guard lock(objects.mutex);
  tTrail* trail = trails.Find(id);
  if (!trail) return;
  trail->style = style;
  trail->changed = true;
}

int tTrailList::GetTrailPointCount(int id) const {
  std::lock_guard lock(objects.mutex);
  const tTrail* trail = trails.Find(id);
  return trail ? trail->Count() : 0;
}

std::optional<tTrailPoints> tTrailList::GetTrailPoints(int id, int first, int count) const {
  std::lock_guard lock(objects.mutex);
  const tTrail* trail = trails.Find(id);
  if (!trail || first < 0 || count < 0 || first > trail->Count() - count) return std::nullopt;
  return trail->Part(first, count);
}

std::optional<tTrailPoints> tTrailList::FindTrailPoints(int id, int& next,
                                                        const tMercatorPoint& origin,
                                                        const tMercatorRect& place) const {
  constexpr int kTogether = 100;
  std::lock_guard lock(objects.mutex);
  const tTrail* trail = trails.Find(id);
  while (trail && next < trail->Count()) {
    const int first = std::max(next - 1, 0);
    next = std::min(next + kTogether, trail->Count());
    int sides = ~0;  // of the place, on which all of them lie
    for (int i = first; i < next && sides != 0; ++i) {
      const tMercatorPoint& point = trail->track.points[trail->skipped + i];
      const int y = DifferenceY(origin.y, point.y), x = DifferenceX(origin.x, point.x);
      sides &= (y < place.y0) | (y > place.y1) << 1 | (x < place.x0) << 2 | (x > place.x1) << 3;
    }
    if (sides == 0) return trail->Part(first, next - first);
  }
  return std::nullopt;
}

tStoreResult tTrailList::AppendTrailPoints(int id, const tTrailPoints& points) {
  std::lock_guard lock(objects.mutex);
  tTrail* trail = trails.Find(id);
  if (!trail) return kRefused;
  for (int i = 0; i < points.Count(); ++i) {
    trail->track.Append(points.points[i], points.connected[i]);
  }
  trail->Trim();
  trail->changed = true;
  return kStored;
}

int tTrailList::GetTrailMaxPoints(int id) const {
  std::lock_guard lock(objects.mutex);
  const tTrail* trail = trails.Find(id);
  return trail ? trail->maxPoints : 0;
}

void tTrailList::SetTrailMaxPoints(int id, int maximum) {
  std::lock_guard lock(objects.mutex);
  tTrail* trail = trails.Find(id);
  if (!trail) return;
  trail->maxPoints = std::clamp(maximum, 0, kPointLimit);
  trail->Trim();
  trail->changed = true;
}

void tTrailList::LoadTrail(int id, tMemoryStream& body) {
  if (!trails.IsNumber(id)) return;
  tTrail trail;
  ReadFields(body, static_cast<tHead&>(trail));
  trail.maxPoints = std::clamp(trail.maxPoints, 0, kPointLimit);
  trails.Put(id, std::move(trail));
}

void tTrailList::LoadTrailPoints(int id, int part, tMemoryStream& body) {
  tTrail* trail = trails.Find(id);
  if (!trail || part < trail->firstPart) {  // left over from a power failure
    objects.Remove(KeyOf(id, part));
    return;
  }
  const int before = trail->track.Count();
  if (!UnpackTrail(body.Bytes(), trail->track, kPointLimit + 2 * kChunkPoints)) {
    DbgPrintf("User data: points of trail %d lost", id);
    return;
  }
  const bool isNext = trail->chunks.empty() || part == trail->chunks.back().part + 1;
  if (!isNext && before < trail->track.Count()) trail->track.connected[before] = false;
  trail->chunks.push_back({part, trail->track.Count() - before});
}

void tTrailList::FinishTrails() {
  for (const int id : trails.Ids()) {
    tTrail& trail = *trails.Find(id);
    const bool isWhole = !trail.chunks.empty() && trail.chunks.front().part == trail.firstPart;
    trail.skipped = isWhole ? std::clamp(trail.skipped, 0, trail.track.Count()) : 0;
    trail.Trim();
  }
}

bool tTrailList::SaveTrails() {
  bool saved = true;
  for (const int id : trails.Ids()) {
    tTrail& trail = *trails.Find(id);
    if (trail.changed) saved = Save(id, trail) == kStored && saved;
  }
  return saved;
}

void tTrailList::ForgetTrails() { trails.Clear(); }
