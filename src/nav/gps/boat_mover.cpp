#include "nav/gps/boat_mover.h"

#include <mutex>
#include <utility>

#include "kernel/start.h"
#include "nav/gps/gps.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/recordings.h"

/** How the boat is handed from one mover to the next. What dialogs show of it stands in the records
 *  of the simulators: `manual` is off while the boat belongs to what plays. */

namespace {

/** The recording plays on, but no longer says where the boat is. */
template <class T>
void TakeBoatFrom(const tSettingsRecord<T>& recording, bool alsoLater) {
  T played = recording.Load();
  if (!played.movesBoat || !(played.on || alsoLater)) return;
  played.movesBoat = false;
  recording.Save(played);
}

/** True when what plays had her from the user. */
bool EndLoan() {
  tUsersBoat users = kUsersBoat.Load();
  const bool wasLent = std::exchange(users.isLent, false);
  if (wasLent) kUsersBoat.Save(users);
  return wasLent;
}

/** To where the user has left her, whatever had her since. */
void PutBack(tGpsSimulator& boat) {
  const tLatLon place = kUsersBoat.Load().position;
  if (place == tLatLon()) return;  // she has never sailed
  boat.latitude = place.lat;
  boat.longitude = place.lon;
}

}  // namespace

tBoatMover tGPS::Mover() const {
  std::lock_guard guard(mutex);
  const tGpsSimulator boat = kGpsSimulator.Load();
  if (!boat.simulating) return tBoatMover::Receiver;
  return boat.manual ? tBoatMover::User : player;
}

void tGPS::LetMove(tBoatMover who) {
  using enum tBoatMover;
  {
    std::lock_guard guard(mutex);
    tGpsSimulator boat = kGpsSimulator.Load();
    const bool plays = who != Receiver && who != User;
    player = plays ? who : Receiver;
    if (boat.simulating && boat.manual) {
      kUsersBoat.Save({simulator.Place(), plays});
    } else if (!plays) {
      EndLoan();
    }
    boat.manual = !plays;
    if (!plays) boat.simulating = who == User;
    kGpsSimulator.Save(boat);
  }
  // A boat that the user sails stays his, whatever he plays later.
  if (who != SonarLog) TakeBoatFrom(kSonarSimulator, who == User);
  if (who != RadarLog) TakeBoatFrom(kRadarSimulator, who == User);
}

void tGPS::EndMove(tBoatMover who) {
  std::lock_guard guard(mutex);
  if (player != who) return;
  player = tBoatMover::Receiver;
  tGpsSimulator boat = kGpsSimulator.Load();
  if (boat.manual) return;
  boat.manual = true;
  boat.simulating = EndLoan();
  if (boat.simulating) {
    PutBack(boat);
    simulator.Apply({});  // one under way would keep her place
  }
  kGpsSimulator.Save(boat);
}

/** A receiver appears. What plays may take the boat again once that is known. */
void tGPS::StopSimulator() {
  EndLoan();
  tGpsSimulator boat = kGpsSimulator.Load();
  if (!std::exchange(boat.simulating, false)) return;
  kGpsSimulator.Save(boat);
}

/** What moved the boat when the unit was switched off does not play now. The user's goes on from
 *  where she was. */
void tGPS::ResumeSimulator() {
  tGpsSimulator boat = kGpsSimulator.Load();
  const bool wasLent = EndLoan();
  if (!std::exchange(boat.manual, true)) boat.simulating = wasLent;
  if (boat.simulating) PutBack(boat);
  kGpsSimulator.Save(boat);
  if (TestMode() == tTestMode::Test) boat.simulating = false;
  Apply(boat);
}

template <class T>
void tGPS::FollowRecording(const tSettingsRecord<T>& recording, tBoatMover who) {
  WhenSaved<T>([this, &recording, who, moves = false](const T&) mutable {
    const T played = recording.Load();  // its player may have given it up by now
    const bool moved = std::exchange(moves, played.on && played.movesBoat);
    if (moves != moved) moves ? LetMove(who) : EndMove(who);
  });
}

void tGPS::FollowRecordings() {
  FollowRecording(kSonarSimulator, tBoatMover::SonarLog);
  FollowRecording(kRadarSimulator, tBoatMover::RadarLog);
}
