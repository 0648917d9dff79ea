#include "nav/navigation/navigation.h"

#include <mutex>

#include "kernel/server.h"
#include "nav/gps/gps.h"
#include "ui/toolkit/page_layout_settings.h"

tNavigation& Navigation() {
  static auto& navigation = *new tNavigation;
  return navigation;
}

// ---- the leg

void tNavigation::SetLeg(const tLatLon& from, const tLatLon& to, bool atOnce) {
  std::lock_guard guard(mutex);
  way.SetLeg(from, to);
  way.Update();
  isLegActive = true;
  if (isSteering && !atOnce) {
    nextLeg = {from, to};
  } else {
    nextLeg.reset();
    helm.SetLeg(from, to);
  }
  Steer();
  if (hasFix) Tell();
}

void tNavigation::StopLeg() {
  std::lock_guard guard(mutex);
  isLegActive = false;
  SetLegSequencing(false);
}

void tNavigation::SetLegSequencing(bool on) {
  std::lock_guard guard(mutex);
  isSteering = on;
  if (nextLeg) helm.SetLeg(nextLeg->from, nextLeg->to);
  nextLeg.reset();
}

void tNavigation::Steer() {
  if (!isSteering || !hasFix) return;  // after power-on nobody knows yet from where
  if (nextLeg) {
    if (kPageLayoutSettings.Load().use == tPageLayoutSettings::kDirectionsOnly) return;
    helm.SetLeg(nextLeg->from, nextLeg->to);
  }
  helm.position = way.position;
  helm.UpdatePositionTerms();
  helm.UpdateDistance();
  helm.UpdateBearing();
  helm.UpdateBackBearing();
  helm.UpdateAlongTrack();
  const bool isPast = helm.alongTrack < 0 && !nextLeg;
  nextLeg.reset();
  if (!isPast) GPS().SteerSimulator(helm.bearing);
}

// ---- fixes

void tNavigation::OnFix(const tGpsFix& fix) {
  std::lock_guard guard(mutex);
  const tLatLon before = last.Position();
  last = fix;
  // One that is none may lie anywhere: the boat is where it was seen last.
  if (fix.valid) {
    isInSight = true;
  } else if (isInSight) {
    last.SetPosition(before);
  }
  hasFix = true;
  way.position = last.Position();
  way.speed = last.speedKnots;
  way.course = last.course;
  if (isLegActive) {
    way.Update();
    Steer();
  }
  Tell();
}

void tNavigation::InvalidateFix() {
  std::lock_guard guard(mutex);
  last.valid = last.is3D = last.differential = false;
  isInSight = false;
}

// ---- subscribers

bool tNavigation::Subscribe(int key, const tMailAddress& to) {
  std::lock_guard guard(mutex);
  return subscribers.Add(key, to);
}

void tNavigation::Unsubscribe(int key, const tMailAddress& to) {
  std::lock_guard guard(mutex);
  subscribers.Remove(key, to);
}

void tNavigation::Tell() const {
  tNavData news;
  news.fix = last;
  news.legActive = isLegActive;
  news.distance = way.distance;
  news.bearing = way.bearing;
  news.backBearing = way.backBearing;
  news.desiredTrack = way.desiredTrack;
  news.crossTrackError = way.crossTrackError;
  news.alongTrack = way.alongTrack;
  news.vmg = way.vmg;
  news.timeToGo = way.timeToGo;
  news.legStart = way.legStart;
  news.destination = way.destination;
  for (const auto& subscriber : subscribers) {
    Post<tNavDataMessage>(subscriber.address, subscriber.key, news);
  }
}

void StartNavigationServer() {
  StartServer(tComponent::Navigation, [](const tRef<tMessage>& message) {
    if (message->service != tComponent::Gps || message->code != tGpsFixMessage::kCode) return;
    Navigation().OnFix(message->As<tGpsFixMessage>().fix);
  });
  GPS().Subscribe(tGpsNews::Fix, 0, tComponentServer::Lookup(tComponent::Navigation).address);
}
