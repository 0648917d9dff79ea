#pragma once

#include "core/geo/lat_lon.h"
#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

struct tUseWaas {
  bool on = true;
  void Fields(auto& record) { record.Bool(on); }
};
inline constexpr tSettingsRecord<tUseWaas> kUseWaas{.number = 68, .onSave = TellOwner<tUseWaas>};

/** Keeps the track steady at slow speeds. */
struct tTrackSmoothing {
  bool on = true;
  void Fields(auto& record) { record.Bool(on); }
};
inline constexpr tSettingsRecord<tTrackSmoothing> kTrackSmoothing{
    .number = 80, .onSave = TellOwner<tTrackSmoothing>};

/** Takes the position of the device that knows it best. */
struct tAutoGpsSelection {
  bool on = true;
  void Fields(auto& record) { record.Bool(on); }
};
inline constexpr tSettingsRecord<tAutoGpsSelection> kAutoGpsSelection{
    .number = 121, .onSave = TellOwner<tAutoGpsSelection>};

/** How often the receiver works; the last four values are only handed on. */
struct tGpsUpdate {
  int mode = 0;  // 0 all the time
  int intervalMs = 1000;
  std::uint32_t others[4] = {400, 30000, 120000, 10};
  bool operator==(const tGpsUpdate&) const = default;
  void Fields(auto& record) { record.Int16(mode).UInt16(intervalMs).UInt32(others); }
};
inline constexpr tSettingsRecord<tGpsUpdate> kGpsUpdate{.number = 81,
                                                        .onSave = TellOwner<tGpsUpdate>};

/** The boat that the user wants to sail. Who moves the boat at the moment: GPS().Mover(). */
struct tGpsSimulator {
  double latitude = 0, longitude = 0, course = 0;  // radians
  double speed = 86.8976241903323;                 // knots
  double altitude = 0;                             // feet
  bool simulating = false;
  /** Earlier versions noted here that what plays had the boat. */
  bool manual = true;
  void Fields(auto& record) {
    record.Double(latitude, longitude, course, speed, altitude).Bool(simulating, manual);
  }
};
inline constexpr tSettingsRecord<tGpsSimulator> kGpsSimulator{.number = 23,
                                                              .onSave = TellOwner<tGpsSimulator>};

/** Where the boat that the user sails with the simulator is, or goes on when what plays has ended. */
struct tUsersBoat {
  tLatLon position;
  bool isWaiting = false;  // there, to begin

  void Fields(auto& record) { record.Double(position.lat, position.lon).Bool(isWaiting); }
};
inline constexpr tSettingsRecord<tUsersBoat> kUsersBoat{.number = 145};
