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

/** Tells this unit from others of its kind, in the NAME under which it joins the network next. */
struct tNetworkInstance {
  std::uint8_t value = 0;
  void Fields(auto& record) { record.UInt8(value); }
};
inline constexpr tSettingsRecord<tNetworkInstance> kSystemInstance{.number = 135};  // 0 to 15
inline constexpr tSettingsRecord<tNetworkInstance> kDeviceInstance{.number = 136};
