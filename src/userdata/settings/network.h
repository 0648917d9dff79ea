#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"

/** Units on the network hand each other their users' waypoints. */
struct tWaypointSharing {
  bool on = true;
  void Fields(auto& record) { record.Bool(on); }
};
inline constexpr tSettingsRecord<tWaypointSharing> kWaypointSharing{
    .number = 132, .onSave = TellOwner<tWaypointSharing>};

/** Units on the network are dimmed together. */
struct tBacklightSharing {
  bool on = true;
  void Fields(auto& record) { record.Bool(on); }
};
inline constexpr tSettingsRecord<tBacklightSharing> kBacklightSharing{
    .number = 137, .onSave = TellOwner<tBacklightSharing>};
