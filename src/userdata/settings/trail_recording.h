#pragma once

#include "core/settings_record.h"
#include "userdata/settings/record_owner.h"
#include "userdata/store_result.h"

enum class tTrailCriterion : std::int32_t { Automatic, Time, Distance };

/** When the boat's position becomes a point of the active trail. */
struct tTrailRecording {
  bool on = true;
  tTrailCriterion criterion = tTrailCriterion::Automatic;
  std::int32_t seconds = 3;
  double nauticalMiles = 0.0868976241903323;  // a tenth of a statute mile

  void Fields(auto& record) { record.Bool(on).Int32(criterion, seconds).Double(nauticalMiles); }
  void Mend() {
    if (criterion < tTrailCriterion::Automatic || criterion > tTrailCriterion::Distance) {
      criterion = tTrailCriterion::Automatic;
    }
  }
};
inline constexpr tSettingsRecord<tTrailRecording> kTrailRecording{
    .number = 43, .onSave = TellOwner<tTrailRecording>};

/** The trail being recorded. With kNoItem, recording begins a new one. */
struct tActiveTrail {
  int id = kNoItem;
  void Fields(auto& record) { record.Int16(id); }
};
inline constexpr tSettingsRecord<tActiveTrail> kActiveTrail{.number = 33,
                                                            .onSave = TellOwner<tActiveTrail>};

/** The trails in which the real boat and the simulated one go on. */
struct tBoatTrails {
  int real = kNoItem;
  int simulated = kNoItem;

  void Fields(auto& record) { record.Int16(real, simulated); }
};
inline constexpr tSettingsRecord<tBoatTrails> kBoatTrails{.number = 156};
