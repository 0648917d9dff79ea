#pragma once

#include <array>
#include <atomic>
#include <cstdint>
#include <string_view>

#include "kernel/mutex.h"
#include "kernel/subscriber_list.h"
#include "nav/gps/boat_mover.h"
#include "nav/gps/fix_filter.h"
#include "nav/gps/gps_clock.h"
#include "nav/gps/gps_news.h"
#include "nav/gps/gps_settings.h"
#include "nav/gps/nmea_receiver.h"
#include "nav/gps/received_waypoints.h"
#include "nav/gps/receiver_control.h"
#include "nav/gps/simulated_boat.h"
#include "nav/serial/serial_settings.h"

/** Knows where the unit is and what time it is: by its built-in receiver, by one on a serial port or
 *  on the NMEA 2000 network, or because somebody makes it up. Whoever wants to know subscribes:
 *
 *      GPS().Subscribe(tGpsNews::Fix, key, address);
 *
 *  Settings are put to work by saving them (userdata/settings/gps_receiver.h). For any task. */
class tGPS {
 public:
  // ---- news
  /** False when 20 others are told already. */
  bool Subscribe(tGpsNews news, int key, const tMailAddress& to);
  void Unsubscribe(tGpsNews news, int key, const tMailAddress& to);

  // ---- receivers
  /** Helps a receiver that has no fix yet to find one faster. */
  void InitializeReceiver(const tReceiverHint& hint);
  /** Has it look for satellites as if it had never been anywhere. */
  void StartAutoSearch();
  /** Some receiver has said something useful in the last 6 s. */
  bool IsReceiverDataPresent() const { return hasData; }
  /** One has told a position in the last 3 s. */
  bool HasPosition() const;
  /** When the boat was where the last one has told. 0 before. */
  std::int32_t LastPositionUtc() const;
  /** The user says that there is nothing to receive here. */
  void SetGpsOff(bool off) { isOff = off; }
  bool IsGpsOff() const { return isOff; }
  /** On the NMEA 2000 network. Only a receiver is taken. */
  void SetGpsSource(const tDeviceIdent& device);
  /** Stands in for the chosen one, which stays remembered. */
  void SetSubstituteGpsSource(const tDeviceIdent& device);
  /** The one in use. */
  tDeviceIdent GetGpsSource() const;
  tDeviceIdent ChosenGpsSource() const;

  // ---- time, in seconds since 2000
  std::int32_t Utc() const { return clock.Utc(); }
  std::int32_t Local() const;
  /** What his clock says at another moment, by the daylight saving of that day. */
  std::int32_t LocalAt(std::int32_t utc) const;
  /** How far his clock is ahead of UTC when it says `local`. */
  std::int32_t OffsetAt(std::int32_t local) const;
  void SetUtc(std::int32_t utc);
  /** The time where the user is, from which the unit works out his zone. */
  void SetLocal(std::int32_t local);
  /** So many seconds ahead of UTC in winter, whatever the time is. */
  void SetZone(std::int32_t ahead);
  /** He has told it once. */
  bool IsTimeZoneKnown() const;
  /** Who sets his clock to that is in another zone, and does not just put it right. */
  bool IsOtherZone(std::int32_t local) const;

  // ---- who moves the boat
  tBoatMover Mover() const;
  /** Whoever is told last does; the "Simulate Position" of other recordings goes out. What plays
   *  begins with its first position. Recordings are told by their records. Hold no lock. */
  void LetMove(tBoatMover who);
  /** What played has ended: the boat is the user's again if he was sailing it, else the receiver's.
   *  Means nothing from one that somebody else has followed. */
  void EndMove(tBoatMover who);
  /** Where the user's boat is from now on, or begins when he sails her. */
  void PutUsersBoat(const tLatLon& place);
  /** For what plays. Nothing happens when somebody else moves the boat by now, or a receiver has
   *  just appeared. */
  void SetSimulatedMotion(tBoatMover by, const tSimulatedMotion& motion);
  /** Turns the boat that the user sails, and does nothing else. */
  void SteerSimulator(double course);

  /** Distress calls that a radio hears go on to the NMEA 2000 network, which sets this before the
   *  tasks start. */
  tReceivedWaypoints received;

 private:
  friend void StartGps();
  friend void StartGpsServer();

  // The service's mail. These take the mutex themselves, since other areas hear of some of it.
  void OnReceiverMessage(const tReceiverMessage& message);
  void OnSentence(std::string_view sentence, int port);
  void OnNetworkPosition(const tNetworkPositionMail& mail);
  void OnBeacon(const tBeaconStatus& status);
  void OnSecond(std::int32_t utc);

  void OnSolution(const tReceiverSolution& solution);
  void OnReport(const tPositionReport& report, int source);
  bool IsEcho(const tPositionReport& report, int port) const;
  bool Counts(int speaker, bool hasPosition);
  void OnReceiverData();
  void CheckReceiver();
  void Sail();

  // boat_mover.cpp
  void StopSimulator();
  void ResumeSimulator();
  void GoOn(tGpsSimulator boat);
  void FollowRecordings();
  template <class T>
  void FollowRecording(const tSettingsRecord<T>& recording, tBoatMover who);
  void Apply(const tGpsSimulator& wanted);

  void Resume();
  void ApplySettings();
  void Apply(const tSerialPortSettings& wanted);
  void Apply(const tPositionPinning& wanted);
  void Apply(const tTrackSmoothing& wanted);
  void ReloadTimeZone();

  /** Judges a fix and tells it. */
  void Broadcast(tGpsFix& found, double errorMetres);
  void TellFix(const tGpsFix& told);
  void TellSatellites();
  void TellCorrections();
  template <class Message, class T>
  void Tell(tGpsNews what, const T& news);

  struct tSubscribers : tSubscriberList {
    tSubscribers() : tSubscriberList(20) {}
  };
  tSubscribers& ListOf(tGpsNews news) { return subscribers.at(static_cast<std::size_t>(news)); }

  mutable tMutex mutex{tLockRank::Service};
  std::array<tSubscribers, 4> subscribers;
  tGpsClock clock;
  tFixFilter filter;
  tSimulatedBoat simulator;
  int fixesBeforeSimulation = 0;
  tBoatMover mover = tBoatMover::Receiver;  // who was told to; what plays may have no position yet

  tReceiverControl receiver;
  bool isPinning = false;
  std::array<tNmeaReceiver, 3> talkers;  // by their serial port
  int heardSource = 0;                   // a serial port, or the network
  std::int64_t heardSourceUntilMs = 0;
  tSerialPortSettings ports;
  tDeviceIdent source{tDeviceClass::Gps};

  tGpsFix fix;
  double positionError = 0;  // metres
  tSatelliteStatus satellites;
  tCorrectionStatus corrections;  // all but the state
  bool areCorrectionsUsed = false;
  bool areCorrectionsRefused = false;
  std::int64_t correctionsUntilMs = 0;
  std::int64_t dataUntilMs = 0;  // until one is heard
  std::atomic<bool> hasData = false;
  std::atomic<bool> isOff = false;
};

tGPS& GPS();

/** Before the tasks start. */
void StartGps();
/** The service's row of the task table. */
void StartGpsServer();
