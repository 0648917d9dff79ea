#include "nav/gps/gps.h"

#include <mutex>

#include "host/clock.h"
#include "kernel/server.h"
#include "kernel/tick.h"
#include "nav/serial/serial_server.h"
#include "nav/serial/tell_gps.h"
#include "services/eventgen/event_generator.h"
#include "services/sensors/n2k_device.h"
#include "userdata/settings/gps_receiver.h"
#include "userdata/settings/last_position.h"

namespace {

/** From the timer interrupt. */
struct tSecondMail : tMessageOf<tComponent::Gps, 17> {
  explicit tSecondMail(std::int32_t utc) : utc(utc) {}
  std::int32_t utc;
};

/** 0 N 0 E is what nobody has filled in. */
bool IsAnywhere(const tGpsFix& fix) { return fix.latitude != 0 || fix.longitude != 0; }

}  // namespace

tGPS& GPS() {
  static auto& gps = *new tGPS;
  return gps;
}

// ---- news

bool tGPS::Subscribe(tGpsNews news, int key, const tMailAddress& to) {
  std::lock_guard guard(mutex);
  return ListOf(news).Add(key, to);
}

void tGPS::Unsubscribe(tGpsNews news, int key, const tMailAddress& to) {
  std::lock_guard guard(mutex);
  ListOf(news).Remove(key, to);
}

template <class Message, class T>
void tGPS::Tell(tGpsNews what, const T& news) {
  for (const auto& subscriber : ListOf(what)) {
    Post<Message>(subscriber.address, subscriber.key, news);
  }
}

void tGPS::Broadcast(tGpsFix& found, double errorMetres) {
  if (IsAnywhere(found)) {
    filter.Judge(found, errorMetres);
    filter.Remember(found, heardSource, host::TheClock().Milliseconds());
  }
  TellFix(found);
}

void tGPS::TellFix(const tGpsFix& told) {
  if (IsAnywhere(told)) Tell<tGpsFixMessage>(tGpsNews::Fix, told);
}

void tGPS::TellSatellites() { Tell<tSatelliteMessage>(tGpsNews::Satellites, satellites); }

void tGPS::TellCorrections() {
  using enum tCorrectionStatus::tState;
  const bool isSilent = host::TheClock().Milliseconds() > correctionsUntilMs;
  corrections.state = isSilent                ? Silent
                      : areCorrectionsRefused ? Refused
                      : areCorrectionsUsed    ? InUse
                                              : Unused;
  Tell<tCorrectionMessage>(tGpsNews::Corrections, corrections);
}

// ---- time

std::int32_t tGPS::Local() const {
  std::lock_guard guard(mutex);
  return clock.Local();
}

std::int32_t tGPS::LocalAt(std::int32_t utc) const {
  std::lock_guard guard(mutex);
  return clock.LocalAt(utc);
}

std::int32_t tGPS::OffsetAt(std::int32_t local) const {
  std::lock_guard guard(mutex);
  return clock.OffsetAt(local);
}

void tGPS::SetUtc(std::int32_t utc) {
  std::lock_guard guard(mutex);
  clock.SetUtc(utc);
}

void tGPS::SetLocal(std::int32_t local) {
  std::lock_guard guard(mutex);
  clock.SetLocal(local);
}

void tGPS::SetZone(std::int32_t ahead) {
  std::lock_guard guard(mutex);
  clock.SetZone(ahead);
}

bool tGPS::IsTimeZoneKnown() const {
  std::lock_guard guard(mutex);
  return clock.IsZoneKnown();
}

bool tGPS::IsOtherZone(std::int32_t local) const {
  std::lock_guard guard(mutex);
  return clock.IsOtherZone(local);
}

void tGPS::OnSecond(std::int32_t utc) {
  received.Look();
  std::lock_guard guard(mutex);
  Tell<tGpsTimeMessage>(tGpsNews::Time, tGpsTime{tDateTime(utc), tDateTime(clock.LocalAt(utc))});
  CheckReceiver();
  if (simulator.IsSailing()) Sail();
}

// ---- the simulator

void tGPS::SetSimulatedMotion(tBoatMover by, const tSimulatedMotion& motion) {
  std::lock_guard guard(mutex);
  if (by != mover || fixesBeforeSimulation > 0) return;
  if (!simulator.IsSailing() && motion.IsPossible() && motion.speedKnots > 0) {
    tGpsSimulator users = kGpsSimulator.Load();
    // At that of a new unit she would soon leave the waters that he sees.
    if (users.speed == tGpsSimulator().speed) users.speed = motion.speedKnots;
    kGpsSimulator.Save(users);
  }
  simulator.Follow(motion, host::TheClock().Milliseconds());
}

void tGPS::SteerSimulator(double course) {
  std::lock_guard guard(mutex);
  if (Mover() != tBoatMover::User) return;
  tGpsSimulator settings = kGpsSimulator.Load();
  if (settings.course == course) return;
  settings.course = course;
  kGpsSimulator.Save(settings);
}

void tGPS::Sail() {
  const std::int64_t now = host::TheClock().Milliseconds();
  tGpsFix boat = simulator.Sail(now);
  boat.receiverPresent = fix.receiverPresent;
  boat.receiverKnown = dataUntilMs > 0;
  boat.utc = clock.Utc();
  filter.AddRates(boat, now);
  if (mover == tBoatMover::User) kUsersBoat.Save({boat.Position()});
  Broadcast(boat, 0);
}

// ---- settings

void tGPS::SetSubstituteGpsSource(const tDeviceIdent& device) {
  std::lock_guard guard(mutex);
  source = device;
}

tDeviceIdent tGPS::ChosenGpsSource() const { return kGpsSource.Load().device; }

tDeviceIdent tGPS::GetGpsSource() const {
  std::lock_guard guard(mutex);
  return source;
}

void tGPS::Apply(const tSerialPortSettings& wanted) {
  std::lock_guard guard(mutex);
  ports = wanted;
  receiver.SendCorrectionSource(ports);
}

void tGPS::Apply(const tPositionPinning& wanted) {
  std::lock_guard guard(mutex);
  isPinning = wanted.on;
  receiver.SendPinning(isPinning);
}

void tGPS::Apply(const tTrackSmoothing& wanted) {
  std::lock_guard guard(mutex);
  filter.course.isOn = simulator.course.isOn = wanted.on;
}

void tGPS::ReloadTimeZone() {
  std::lock_guard guard(mutex);
  clock.LoadZone();
}

/** The unit goes on where it was switched off. */
void tGPS::Resume() {
  const tLastPosition last = kLastPosition.Load();
  {
    std::lock_guard guard(mutex);
    filter.Resume(last.course);
  }
  InitializeReceiver({last.position, last.altitude, tDateTime(Utc())});
}

void tGPS::ApplySettings() {
  ReloadTimeZone();
  Apply(kTrackSmoothing.Load());
  Apply(kPositionPinning.Load());
  ResumeSimulator();
  if (const auto stored = kGpsSource.LoadStored()) {
    std::lock_guard guard(mutex);
    source = stored->device;
  }
}

// ---- start

void StartGpsServer() {
  static tServiceMail mail;
  mail.Handle<tReceiverMail>([](auto& mail) { GPS().OnReceiverMessage(mail.message); });
  mail.Handle<tSentenceMail>([](auto& mail) { GPS().OnSentence(mail.sentence, mail.port); });
  mail.Handle<tNetworkPositionMail>([](auto& mail) { GPS().OnNetworkPosition(mail); });
  mail.Handle<tSharedWaypointMail>([](auto& mail) { GPS().received.Take(mail.waypoint); });
  mail.Handle<tBeaconMail>([](auto& mail) { GPS().OnBeacon(mail.status); });
  mail.Handle<tSecondMail>([](auto& mail) { GPS().OnSecond(mail.utc); });
  StartServer(tComponent::Gps, [](const tRef<tMessage>& message) { mail.Give(*message); });
}

void StartGps() {
  tGPS& gps = GPS();
  WhenSaved<tGpsSimulator>([&](auto& wanted) { gps.Apply(wanted); });
  WhenSaved<tPositionPinning>([&](auto& wanted) { gps.Apply(wanted); });
  WhenSaved<tTrackSmoothing>([&](auto& wanted) { gps.Apply(wanted); });
  WhenSaved<tGpsUpdate>([&](auto&) { gps.SetGpsOff(false); });
  WhenSaved<tTimeZoneSettings>([&](auto&) { gps.ReloadTimeZone(); });
  gps.FollowRecordings();
  SerialServer().newPortSettings.Listen([&](auto& wanted) { gps.Apply(wanted); });

  AddTickDuty(GpsClock, 5, [&gps, told = gps.Utc()](int ms) mutable {
    gps.clock.Advance(ms);
    if (gps.Utc() != told) TellGps<tSecondMail>(told = gps.Utc());
  });

  tStartUp& startUp = EventGenerator().startUp;
  const std::vector services{tComponent::DataStorage, tComponent::Gps};
  startUp.Add({tStartUpStep::Resume, services, {}, [&] { gps.Resume(); }});
  startUp.Add({tStartUpStep::Settings, services, {}, [&] { gps.ApplySettings(); }});
}
