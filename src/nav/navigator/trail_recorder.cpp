#include "nav/navigator/trail_recorder.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/geo/great_circle.h"
#include "core/text/number_text.h"
#include "core/text/translate.h"
#include "host/clock.h"
#include "nav/navigator/trail_drawing.h"
#include "services/eventgen/event_generator.h"
#include "ui/shell/groupmanager/shell_settings.h"
#include "userdata/data_storage_proxy.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/settings/trail_end.h"

namespace {

constexpr int kMostWaiting = 50;
constexpr int kAnchorage = 6, kSwings = 10;          // points
constexpr double kShortest = 0.0032915766738762235;  // 20 feet in nautical miles

bool Exists(int trail) { return tDataStorageProxy()->GetTrailIndex(trail) != kNoItem; }

int AddNewTrail() {
  const tDataStorageProxy store;
  int trail = kNoItem;
  if (store->AddTrail(trail) != kStored) return kNoItem;
  store->SetTrailName(trail, store->GetDefaultTrailName());
  return trail;
}

void DeleteEmptyTrails(int active, const tBoatTrails& own) {
  const tDataStorageProxy store;
  const tString word = Tr("Trail");
  for (int i = store->GetTrailCount() - 1; i >= 0; --i) {
    const int trail = store->GetTrailAt(i);
    const tString name = store->GetTrailName(trail);
    const bool isOurs = name.Length() > word.Length() && name.Mid(0, word.Length() - 1) == word;
    const bool isInUse = trail == active || trail == own.real || trail == own.simulated;
    if (isOurs && !isInUse && store->GetTrailPointCount(trail) == 0) store->DeleteTrail(trail);
  }
}

/** The 1 of "Trail 1", but nothing for "Trail home". */
std::optional<int> NumberInDefaultName(const tString& name) {
  const tString word = Tr("Trail") + " ";
  const int number = name.Mid(word.Length(), name.Length() - 1).ToInt();
  if (name != word + IntText(number)) return std::nullopt;
  return number;
}

}  // namespace

// ---- what becomes a point

void tTrailRecorder::AddFix(const tGpsFix& fix, bool connected) {
  const auto guard = Guard();
  if (!settings.on) return;
  Select(trail);  // which the user may have deleted
  if (fix.valid) FindOwn(fix.simulated, connected);
  if (trail == kNoItem) return;

  isJoined = connected && !beginsLine;
  beginsLine = false;
  if (!isJoined) EndLine();
  if (!fix.valid) return;
  const tLatLon here = fix.Position();
  if (!isJoined) return Store(here, false);

  if (!IsAnchorage(here)) StoreSwings();
  const bool isDue = IsDue(here, fix.course);
  // A turn began where the boat was before.
  const bool isAtLast = settings.criterion == tTrailCriterion::Automatic;
  if (isDue) Store(isAtLast ? unstored.value_or(stored) : here, true);
  if (!isDue || isAtLast) SetUnstored(here);
}

bool tTrailRecorder::IsDue(const tLatLon& here, double course) const {
  switch (settings.criterion) {
    case tTrailCriterion::Time: {
      constexpr int kHalfFixMs = 500;
      const std::int64_t now = host::TheClock().Milliseconds();
      return now + kHalfFixMs >= storedMs + std::int64_t{settings.seconds} * 1000;
    }
    case tTrailCriterion::Distance:
      return RhumbDistanceNm(stored, here) > settings.nauticalMiles;
    case tTrailCriterion::Automatic:
      break;
  }
  // Off the line from the last point, which in a steady bend has turned half as far as the boat.
  constexpr double kTurn = 5 * kRadiansPerDegree / 2;
  constexpr double kLongest = 17.37952483806646;  // 20 statute miles
  const tLatLon last = unstored.value_or(stored);
  const double way = RhumbDistanceNm(stored, last);
  const double turn = std::remainder(course - run.CourseTo(tMercatorPoint(last)), kTwoPi);
  // A boat that yaws on a straight course turns all the time, and would soon fill her trail.
  const bool hasTurned = std::abs(turn) > kTurn && !run.IsStraightTo(tMercatorPoint(here));
  return way > kLongest || (hasTurned && way > kShortest);
}

/** No speed and no time tells a boat at anchor from one that trolls or searches: only that she has long
 *  turned on the spot. */
bool tTrailRecorder::IsAnchorage(const tLatLon& here) const {
  if (settings.criterion != tTrailCriterion::Automatic || lately.size() < kAnchorage) return false;
  const tLatLon first(lately.front());
  const auto isNear = [&](const tLatLon& place) {
    return RhumbDistanceNm(first, place) <= 10 * kShortest;
  };
  return isNear(here) &&
         std::ranges::all_of(lately, [&](auto& point) { return isNear(tLatLon(point)); });
}

void tTrailRecorder::Store(tLatLon here, bool isConnected) {
  SetUnstored({});
  stored = here;
  run = tStraightRun(here);
  storedMs = host::TheClock().Milliseconds();
  swings.Append(tMercatorPoint(here), isConnected);
  if (!IsAnchorage(here)) return StoreSwings();
  if (swings.Count() <= kSwings) return;
  // A line that began with the first one begins with the next.
  if (!swings.connected[0]) swings.connected[1] = false;
  swings.points.erase(swings.points.begin());
  swings.connected.erase(swings.connected.begin());
}

void tTrailRecorder::StoreSwings() {
  if (swings.points.empty()) return;
  for (int i = 0; i < swings.Count(); ++i) {
    waiting.Append(swings.points[i], swings.connected[i]);
    lately.push_back(swings.points[i]);
  }
  swings = {};
  if (lately.size() > kAnchorage) lately.erase(lately.begin(), lately.end() - kAnchorage);
  if (!holdsPoints || waiting.Count() >= kMostWaiting) Flush();
}

void tTrailRecorder::SetUnstored(const std::optional<tLatLon>& here) {
  unstored = here;
  if (here) run.Add(tMercatorPoint(*here));
  kTrailEnd.Save({here.has_value(), here.value_or(tLatLon())});
}

void tTrailRecorder::EndLine() {
  if (unstored) Store(*unstored, true);
}

void tTrailRecorder::Flush(const tPlotRequest* picture) {
  if (waiting.points.empty()) return;
  const tTrailPoints points = std::exchange(waiting, {});
  // Fails only for a trail that the user has deleted, with which its points go.
  if (tDataStorageProxy()->AppendTrailPoints(trail, points) != kStored) return;
  if (picture) {
    tTrailPoints line;
    if (end) line.Append(*end, false);
    for (int i = 0; i < points.Count(); ++i) line.Append(points.points[i], points.connected[i]);
    DrawTrailPoints(*picture, trail, line);
  }
  end = points.points.back();
}

// ---- which trail

void tTrailRecorder::FindOwn(bool isSimulated, bool wasSailing) {
  int& hers = isSimulated ? own.simulated : own.real;
  int& others = isSimulated ? own.real : own.simulated;
  if (trail == hers) return;
  // One that is neither's was chosen by the user: for the boat that sails just then, and ashore for the next
  // trip. At sea he may also choose that of the simulated boat.
  const bool isNeithers = trail != others;
  const bool isForTrip = isSimulated && !wasSailing && own.real != kNoItem;
  const bool isChosen = isNeithers ? !isForTrip : wasSailing && !isSimulated;
  // The last that has room is for the real boat.
  const tDataStorageProxy store;
  const bool isLast =
      !isSimulated && hers == kNoItem && store->GetTrailCount() == store->GetTrailLimit();
  if (isChosen || isLast) {
    hers = trail;
    if (!isNeithers) others = kNoItem;
  } else {
    others = trail;
    Finish();
    kActiveTrail.Save({hers});
    hers = trail;
  }
  kBoatTrails.Save(own);
}

void tTrailRecorder::Select(int wanted) {
  const auto guard = Guard();
  for (int* const id : {&own.real, &own.simulated}) {
    if (*id == kNoItem || Exists(*id)) continue;
    *id = kNoItem;  // before another trail has the number
    kBoatTrails.Save(own);
  }
  if (wanted == trail && Exists(wanted)) return;
  if (Exists(trail)) Finish();
  SetUnstored({});
  swings = waiting = {};
  beginsLine = true;
  isJoined = false;

  // When the user has deleted another one, the real boat goes on in hers.
  const int next = wanted == kNoItem || Exists(wanted) ? wanted : own.real;
  trail = Exists(next) ? next : settings.on ? AddNewTrail() : kNoItem;
  const tDataStorageProxy store;
  const int count = store->GetTrailPointCount(trail), known = std::min(count, kAnchorage);
  lately = store->GetTrailPoints(trail, count - known, known).value_or(tTrailPoints()).points;
  end = lately.empty() ? std::nullopt : std::optional(lately.back());
  if (trail != wanted) kActiveTrail.Save({trail});
}

void tTrailRecorder::Resume() {
  isLanguageChosen = kLanguageSetting.Load().language != tLanguage::NotSet;
  const int last = kActiveTrail.Load().id;
  const auto known = kBoatTrails.LoadStored();
  own = known.value_or(tBoatTrails());
  DeleteEmptyTrails(last, own);
  const tTrailEnd cut = kTrailEnd.Load();
  Select(last);
  if (!known && end) {
    const bool isSimulated = kNavDestination.Load().boat == tSailedBy::SimulatedBoat;
    (isSimulated ? own.simulated : own.real) = trail;
    kBoatTrails.Save(own);
  }
  kActiveTrail.Commit();

  const auto guard = Guard();
  if (cut.isOpen && trail == last && end) Store(cut.position, true);
}

void tTrailRecorder::NameIn(tLanguage language) {
  const auto guard = Guard();
  const tDataStorageProxy store;
  const auto number = NumberInDefaultName(store->GetTrailName(trail));
  const bool isKnown =
      std::exchange(isLanguageChosen, true) && store->GetTrailPointCount(trail) > 0;
  if (isKnown || !number) return;
  store->SetTrailName(trail, Tr("Trail", language) + " " + IntText(*number));
}

void tTrailRecorder::Apply(const tTrailRecording& wanted) {
  const auto guard = Guard();
  if (wanted.on != settings.on) {
    Finish();
    beginsLine = true;
    isJoined = false;
  }
  settings = wanted;
}

void tTrailRecorder::Finish() {
  const auto guard = Guard();
  EndLine();
  StoreSwings();
  Flush();
}

// ---- for maps

int tTrailRecorder::ActiveTrail() const {
  const auto guard = Guard();
  return trail;
}

bool tTrailRecorder::Extends(int which) const {
  const auto guard = Guard();
  return settings.on && trail != kNoItem && trail == which;
}

tTrailRecorder::tEnd tTrailRecorder::End() const {
  const auto guard = Guard();
  return {end, isJoined};
}

void tTrailRecorder::HoldPoints() {
  const auto guard = Guard();
  holdsPoints = true;
}

void tTrailRecorder::DrawPoints(const tPlotRequest* picture) {
  const auto guard = Guard();
  holdsPoints = false;
  Flush(picture);
}
