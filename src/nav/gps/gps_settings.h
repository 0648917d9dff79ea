#pragma once

#include "core/settings_record.h"
#include "userdata/data_ident.h"
#include "userdata/settings/record_owner.h"

/** Keeps the position of a boat that lies still from wandering. */
struct tPositionPinning {
  bool on = false;
  void Fields(auto& record) { record.Bool(on); }
};
inline constexpr tSettingsRecord<tPositionPinning> kPositionPinning{
    .number = 21, .onSave = TellOwner<tPositionPinning>};

/** The device of the NMEA 2000 network whose positions the unit takes. */
struct tGpsSource {
  tDeviceIdent device{tDeviceClass::Gps};
  void Fields(auto& record) { record.Part(device); }
};
inline constexpr tSettingsRecord<tGpsSource> kGpsSource{
    .number = 125, .whenMissing = tSettingsRecord<tGpsSource>::Leave};
