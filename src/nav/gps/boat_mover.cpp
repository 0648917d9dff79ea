#include "nav/gps/boat_mover.h"

#include <mutex>
#include <utility>

#include "kernel/start.h"
#include "nav/gps/gps.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/nav_destination.h"
#include "userdata/settings/recordings.h"

/** How the boat is handed from one mover to the next. */

namespace {

bool Plays(tBoatMover who) { return who != tBoatMover::Receiver && who != tBoatMover::User; }

/** The recording plays on, but no longer says where the boat is. */
template <class T>
void TakeBoatFrom(const tSettingsRecord<T>& recording, bool alsoLater) {
  T played = recording.Load();
  if (!played.movesBoat || !(played.on || alsoLater)) return;
  played.movesBoat = false;
  recording.Save(played);
}

}  // namespace

tBoatMover tGPS::Mover() const {
  std::lock_guard guard(mutex);
  return simulator.IsSailing() ? mover : tBoatMover::Receiver;
}

void tGPS::LetMove(tBoatMover who) {
  using enum tBoatMover;
  {
    std::lock_guard guard(mutex);
    mover = who;
    if (!Plays(who)) {
      tGpsSimulator boat = kGpsSimulator.Load();
      boat.simulating = who == User;
      kGpsSimulator.Save(boat);
    }
  }
  // A boat that the user sails stays his, whatever he plays later.
  if (who != SonarLog) TakeBoatFrom(kSonarSimulator, who == User);
  if (who != RadarLog) TakeBoatFrom(kRadarSimulator, who == User);
}

void tGPS::EndMove(tBoatMover who) {
  std::lock_guard guard(mutex);
  if (mover == who) GoOn(kGpsSimulator.Load());
}

void tGPS::PutUsersBoat(const tLatLon& place) {
  std::lock_guard guard(mutex);
  const bool isSailing = Mover() == tBoatMover::User;
  if (isSailing) simulator.PutAt(place);
  kUsersBoat.Save({place, !isSailing});
}

/** What plays has the boat until it ends, whatever the user wants of his own meanwhile. */
void tGPS::Apply(const tGpsSimulator& wanted) {
  std::lock_guard guard(mutex);
  if (Plays(mover)) return;
  mover = wanted.simulating ? tBoatMover::User : tBoatMover::Receiver;
  simulator.Apply(wanted);
  if (wanted.simulating) kUsersBoat.Save({simulator.Place()});
}

/** A receiver appears. What plays may take the boat again once that is known. */
void tGPS::StopSimulator() {
  simulator.Apply({});
  tGpsSimulator boat = kGpsSimulator.Load();
  if (std::exchange(boat.simulating, false)) kGpsSimulator.Save(boat);
}

/** Nothing plays any more. The user's boat goes on from where he has left her. */
void tGPS::GoOn(tGpsSimulator boat) {
  std::lock_guard guard(mutex);
  mover = tBoatMover::Receiver;
  simulator.Apply({});  // one under way would keep her place
  const tLatLon place = kUsersBoat.Load().position;
  if (place != tLatLon()) {  // she has sailed
    boat.latitude = place.lat;
    boat.longitude = place.lon;
  }
  kGpsSimulator.Save(boat);
}

void tGPS::ResumeSimulator() {
  std::lock_guard guard(mutex);
  tGpsSimulator boat = kGpsSimulator.Load();
  if (!std::exchange(boat.manual, true)) boat.simulating = kUsersBoat.Load().isWaiting;
  // Beside a receiver, which may not be heard yet, the boat is the real one.
  if (kNavDestination.Load().boat == tSailedBy::ShownBoat) boat.simulating = false;
  // A demo begins to play as soon as it has reset the settings. A trail ends with them.
  if (Plays(mover) && mover != tBoatMover::Trail) {
    kGpsSimulator.Save(boat);
  } else {
    GoOn(boat);
  }
  if (TestMode() == tTestMode::Test) simulator.Apply({});
}

template <class T>
void tGPS::FollowRecording(const tSettingsRecord<T>& recording, tBoatMover who) {
  WhenSaved<T>([this, &recording, who](const T&) {
    const T played = recording.Load();  // its player may have given it up by now
    const bool moves = played.on && played.movesBoat;
    moves ? LetMove(who) : EndMove(who);
  });
}

void tGPS::FollowRecordings() {
  FollowRecording(kSonarSimulator, tBoatMover::SonarLog);
  FollowRecording(kRadarSimulator, tBoatMover::RadarLog);
}
