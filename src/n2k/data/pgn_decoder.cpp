#include "n2k/data/pgn_decoder.h"

#include <cmath>
#include <utility>

#include "n2k/can/wire_units.h"
#include "n2k/devices/device_alarms.h"
#include "userdata/data_type.h"

namespace {

using tMaybe = std::optional<double>;

// ---- how fields are read

/** A code in a few bits, none of whose values means "not available". */
struct tBits {
  int at = -1;
  int first = 0;
  int count = 8;

  bool Exist() const { return at >= 0; }
  /** All bits set: where nothing is known, unless that is a value like any other. */
  std::uint32_t Unknown() const { return (1U << count) - 1; }
  std::optional<std::uint32_t> In(const tN2kMessage& message) const {
    return message.Bits(static_cast<std::size_t>(at), first, count);
  }
};

using tReader = tMaybe (*)(const tN2kMessage&, std::size_t at);

template <class T>
tMaybe Number(const tN2kMessage& message, std::size_t at) {
  return message.Field<T>(at);
}
constexpr tReader kInt8 = Number<std::int8_t>;
constexpr tReader kInt16 = Number<std::int16_t>;
constexpr tReader kUInt16 = Number<std::uint16_t>;
constexpr tReader kInt32 = Number<std::int32_t>;
constexpr tReader kUInt32 = Number<std::uint32_t>;

template <int count>
tMaybe Code(const tN2kMessage& message, std::size_t at) {
  return message.Bits(at, 0, count);
}

tMaybe WholeRevolutions(const tN2kMessage& message, std::size_t at) {
  const tMaybe quarters = kUInt16(message, at);
  return quarters ? tMaybe(std::floor(*quarters / 4)) : quarters;
}

/** Centimetres below the transducer, and the millimetres behind them that are to be added. */
tMaybe DepthWithOffset(const tN2kMessage& message, std::size_t at) {
  const tMaybe depth = kUInt32(message, at);
  return depth ? tMaybe(*depth + kInt16(message, at + 4).value_or(0) / 10) : depth;
}

/** The picture of both tabs is there as long as the device speaks. */
tMaybe AlwaysThere(const tN2kMessage& message, std::size_t at) {
  return kInt8(message, at).value_or(0);
}

constexpr int kMagneticNorth = 1;

/** True or magnetic; the codes that follow mean something else for the wind. */
template <int first>
tMaybe North(const tN2kMessage& message, std::size_t at) {
  constexpr std::uint32_t kUnknownReference = 4;
  const auto code = message.Bits(at, first, 2);
  return code ? tMaybe(*code > kMagneticNorth ? kUnknownReference : *code) : std::nullopt;
}

struct tScale {
  double step = 1;
  double zero = 0;
};
constexpr tScale kAsItIs;
constexpr tScale kTenths{0.1};
constexpr tScale kCentimetres{0.01 * kFeetPerMetre};
constexpr tScale kSpeed{wire::kSpeedStep};
constexpr tScale kAngle{wire::kAngleStep};
constexpr tScale kTurning{3.125e-8 * 30 / kPi};
constexpr tScale kDecipascals{0.1 * wire::kPsiPerPascal};
constexpr tScale kHectopascals{100 * wire::kPsiPerPascal};
constexpr tScale kKilopascals{1000 * wire::kPsiPerPascal};
constexpr tScale kDecikelvin{0.1, wire::kZeroKelvin};
constexpr tScale kCentikelvin{0.01, wire::kZeroKelvin};
constexpr tScale kDecilitres{wire::kVolumeStep};
constexpr tScale kDrops{wire::kVolumeStep / 1000};  // of a tenth of a millilitre
constexpr tScale kPercent{0.004};
constexpr tScale kSecondsAsHours{1.0 / 3600};
constexpr tScale kTimeOfDay{1.0 / wire::kTimeStepsASecond};

// ---- what the messages hold

struct tFieldRow {
  tPgn pgn;
  std::size_t at;
  tReader read;
  tScale scale;
  tDataType type;
  int modifier = 0;
  tBits modifierBits = {};  // where the message says it
};

// clang-format off
constexpr tFieldRow kFields[] = {
    {kSensorTemperaturePgn, 3, kUInt16, kCentikelvin, kTemperatureData, 0, {2}},
    {kSystemTimePgn,    4, kUInt32, kTimeOfDay, kUtcTimeData},
    {kRudderPgn,        4, kInt16, kAngle, kRudderData},
    {kHeadingPgn,       1, kUInt16, kAngle, kHeadingData},
    {kHeadingPgn,       7, North<0>, kAsItIs, kAngleReferenceData},
    {kRateOfTurnPgn,    1, kInt32, kTurning, kRateOfTurnData},
    {kAttitudePgn,      1, kInt16, kAngle, kYawData},
    {kAttitudePgn,      3, kInt16, kAngle, kPitchData},
    {kAttitudePgn,      5, kInt16, kAngle, kRollData},
    {kVariationPgn,     4, kInt16, kAngle, kVariationData},
    {kEngineRapidPgn,   1, WholeRevolutions, kAsItIs, kEngineRpmData},
    {kEngineRapidPgn,   3, kUInt16, kHectopascals, kPressureData, kBoostPressure},
    {kEngineRapidPgn,   5, kInt8, kAsItIs, kEngineTrimData},
    {kEngineDynamicPgn, 1, kUInt16, kHectopascals, kPressureData, kOilPressure},
    {kEngineDynamicPgn, 3, kUInt16, kDecikelvin, kTemperatureData, kOilTemperature},
    {kEngineDynamicPgn, 5, kUInt16, kCentikelvin, kTemperatureData, kEngineTemperature},
    {kEngineDynamicPgn, 7, kInt16, kAsItIs, kAlternatorData},
    {kEngineDynamicPgn, 9, kInt16, kDecilitres, kFuelRateData},
    {kEngineDynamicPgn, 11, kUInt32, kSecondsAsHours, kEngineHoursData},
    {kEngineDynamicPgn, 15, kUInt16, kHectopascals, kPressureData, kCoolantPressure},
    {kEngineDynamicPgn, 17, kUInt16, kKilopascals, kPressureData, kFuelPressure},
    {kEngineDynamicPgn, 24, kInt8, kAsItIs, kEngineLoadData},
    {kEngineDynamicPgn, 25, kInt8, kAsItIs, kEngineTorqueData},
    {kTransmissionPgn,  1, Code<2>, kAsItIs, kGearData},
    {kTransmissionPgn,  2, kUInt16, kHectopascals, kPressureData, kOilPressure},
    {kTransmissionPgn,  4, kUInt16, kDecikelvin, kTemperatureData, kOilTemperature},
    {kEngineStaticPgn,  1, WholeRevolutions, kAsItIs, kRatedRpmData},
    {kFluidLevelPgn,    1, kInt16, kPercent, kLevelData, 0, {0, 4, 4}},
    {kFluidLevelPgn,    3, kUInt32, kDecilitres, kCapacityData, 0, {0, 4, 4}},
    {kBatteryPgn,       1, kInt16, kAsItIs, kBatteryVoltageData},
    {kBatteryPgn,       3, kInt16, kTenths, kBatteryCurrentData},
    {kBatteryPgn,       5, kUInt16, kCentikelvin, kTemperatureData, kBatteryTemperature},
    {kSpeedPgn,         1, kUInt16, kSpeed, kSpeedData, kThroughWater},
    {kSpeedPgn,         3, kUInt16, kSpeed, kSpeedData, kOverGround},
    {kDepthPgn,         1, DepthWithOffset, kCentimetres, kDepthData},
    {kWindPgn,          1, kUInt16, kSpeed, kSpeedData, kWindSpeed},
    {kWindPgn,          3, kUInt16, kAngle, kWindDirectionData},
    {kWindPgn,          5, Code<3>, kAsItIs, kAngleReferenceData},
    {kWeatherPgn,       1, kUInt16, kCentikelvin, kTemperatureData, kWaterTemperature},
    {kWeatherPgn,       3, kUInt16, kCentikelvin, kTemperatureData, kOutsideTemperature},
    {kWeatherPgn,       5, kUInt16, kHectopascals, kPressureData, kAirPressure},
    {kEnvironmentPgn,   2, kUInt16, kCentikelvin, kTemperatureData, 0, {1, 0, 6}},
    {kEnvironmentPgn,   4, kInt16, kPercent, kHumidityData, 0, {1, 6, 2}},
    {kEnvironmentPgn,   6, kUInt16, kHectopascals, kPressureData, kAirPressure},
    {kTemperaturePgn,   3, kUInt16, kCentikelvin, kTemperatureData, 0, {2}},
    {kHumidityPgn,      3, kInt16, kPercent, kHumidityData, 0, {2}},
    {kPressurePgn,      3, kInt32, kDecipascals, kPressureData, 0, {2}},
    {kTrimTabsPgn,      0, kInt8, kAsItIs, kPortTrimTabData},
    {kTrimTabsPgn,      1, kInt8, kAsItIs, kStarboardTrimTabData},
    {kTrimTabsPgn,      1, AlwaysThere, kAsItIs, kTrimTabsData},
    {kDirectionDataPgn, 0, North<4>, kAsItIs, kAngleReferenceData},
    {kDirectionDataPgn, 2, kUInt16, kAngle, kLegCourseData},
    {kDirectionDataPgn, 4, kUInt16, kSpeed, kSpeedData, kOverGround},
    {kDirectionDataPgn, 6, kUInt16, kAngle, kHeadingData},
    {kDirectionDataPgn, 8, kUInt16, kSpeed, kSpeedData, kThroughWater},
    {kFuelUsedPgn,      3, kUInt32, kDrops, kFuelUsedData},
    {kFuelUsedPgn,      11, kUInt32, kDrops, kTripFuelData},
    {kFuelUsedPgn,      15, kUInt32, kDrops, kSeasonFuelData},
    {kFuelUsedPgn,      20, kInt16, kPercent, kKValueData},
};
// clang-format on
static_assert(std::ranges::is_sorted(kFields, {}, &tFieldRow::pgn),
              "in the order of their messages");

/** Most instruments tell the apparent and the true wind in turns. Sails are trimmed by the former. */
bool IsOtherThanApparentWind(const tN2kMessage& wind) {
  constexpr std::uint32_t kApparent = 2;
  return wind.Bits(5, 0, 3) != kApparent;
}
/** A sounder's gateway may tell each depth twice, and only once from where it counts. */
bool IsDepthWithoutOffset(const tN2kMessage& depth) { return !depth.Field<std::int16_t>(5); }
bool IsMagnetic(const tN2kMessage& heading) { return heading.Bits(7, 0, 2) == kMagneticNorth; }
/** A gearbox has oil, too, but that of the engine matters more. What belongs to a course is told more often
 *  by who measures it. */
bool Always(const tN2kMessage&) { return true; }

struct tMessageRow {
  tPgn pgn;
  tDeviceType sender;  // what sends such a thing
  tBits instance = {};
  bool isInstanceOfDevice = false;
  tBits north = {};  // to which its directions refer
  /** Another message may tell the same better: tDataValue::isSecondBest. */
  bool (*isSecondBest)(const tN2kMessage&) = nullptr;
};

constexpr tMessageRow kMessages[] = {
    {kSensorTemperaturePgn, kTemperatureDevice},
    {kSystemTimePgn, kUnknownDevice},
    {kRudderPgn, kHeadingDevice, {0}},
    {kHeadingPgn, kHeadingDevice, {}, false, {7, 0, 2}, IsMagnetic},
    {kRateOfTurnPgn, kHeadingDevice},
    {kAttitudePgn, kHeadingDevice},
    {kVariationPgn, kHeadingDevice},
    {kEngineRapidPgn, kEngineDevice, {0}},
    {kEngineDynamicPgn, kEngineDevice, {0}},
    {kTransmissionPgn, kEngineDevice, {0}, false, {}, Always},
    {kEngineStaticPgn, kEngineDevice, {0}, true},
    {kFluidLevelPgn, kFluidLevelDevice, {0, 0, 4}, true},
    {kBatteryPgn, kEngineDevice, {0}, true},
    {kSpeedPgn, kSpeedDevice},
    {kDepthPgn, kDepthDevice, {}, false, {}, IsDepthWithoutOffset},
    {kWindPgn, kHeadingDevice, {}, false, {}, IsOtherThanApparentWind},
    {kWeatherPgn, kEngineDevice},
    {kEnvironmentPgn, kHeadingDevice},
    {kTemperaturePgn, kTemperatureDevice, {1}},
    {kHumidityPgn, kHeadingDevice, {1}},
    {kPressurePgn, kPressureDevice, {1}},
    {kTrimTabsPgn, kTrimTabDevice},
    {kDirectionDataPgn, kHeadingDevice, {}, false, {0, 4, 2}, Always},
    {kEngineInstancePgn, kEngineDevice, {2}, true},
    {kFuelUsedPgn, kUnknownDevice, {2}},
};
constexpr const tMessageRow* RowOf(std::uint32_t pgn) {
  const auto row = std::ranges::find(kMessages, pgn, &tMessageRow::pgn);
  return row == std::end(kMessages) ? nullptr : row;
}
static_assert(std::ranges::all_of(kFields, [](auto& field) { return RowOf(field.pgn); }),
              "fields are read of the messages that have a row in kMessages");

/** A warning for each of the first bits of a word, which has all bits set when it says nothing. */
struct tStatusRow {
  tPgn pgn;
  tBits word;
  int firstAlarm;
  int alarms;
};
constexpr tStatusRow kStatusWords[] = {{kEngineDynamicPgn, {20, 0, 16}, 2, 16},
                                       {kEngineDynamicPgn, {22, 0, 16}, 18, 8},
                                       {kTransmissionPgn, {6}, 30, 5}};

// ---- decoding

/** Pressure sensors number what they measure in their own way. The unit has no name for steam, compressed
 *  air, hydraulics, filters and the altimeter's setting, but keeps them apart. */
int PressureKindOf(std::uint32_t source) {
  constexpr int kKinds[] = {kAirPressure, kPipePressure, 8, 9, 10, 11, 12,
                            kOilPressure, kFuelPressure};
  return source < std::size(kKinds) ? kKinds[source] : static_cast<int>(source);
}

std::vector<tDataValue> Readings(const tN2kMessage& message, const tMessageRow& row, int instance) {
  const auto fields = std::ranges::equal_range(kFields, message.pgn, {}, &tFieldRow::pgn);
  std::vector<tDataValue> readings;
  readings.reserve(fields.size());
  const bool isMagnetic = row.north.Exist() && row.north.In(message) == kMagneticNorth;
  const bool isSecondBest = row.isSecondBest && row.isSecondBest(message);
  for (const tFieldRow& field : fields) {
    const auto modifier =
        field.modifierBits.Exist() ? field.modifierBits.In(message) : field.modifier;
    if (!modifier) continue;
    const int kind =
        message.pgn == kPressurePgn ? PressureKindOf(*modifier) : static_cast<int>(*modifier);
    tMaybe value = field.read(message, field.at);
    if (value) value = *value * field.scale.step + field.scale.zero;
    readings.push_back(tDataValue::Of(DataIdent(field.type, kind, instance), value));
    readings.back().isMagnetic = isMagnetic;
    readings.back().isSecondBest = isSecondBest;
  }
  return readings;
}

void TakeWarnings(const tN2kMessage& message, int instance, tN2kDevice& device, tDecoded& decoded) {
  constexpr int kSlowestTurns = 400;
  const auto turns = device.values.Reading(DataIdent(kEngineRpmData, 0, instance));
  std::optional<bool> stands;
  if (turns) stands = *turns < kSlowestTurns;
  // Who turns the key may hear of the oil before the turns are told.
  if (!turns && decoded.isNews) stands = true;
  for (const tStatusRow& row : kStatusWords) {
    const auto word = row.pgn == message.pgn ? row.word.In(message) : std::nullopt;
    if (!word || *word == row.word.Unknown()) continue;
    for (int bit = 0; bit < row.alarms; ++bit) {
      tDeviceAlarm alarm{row.firstAlarm + bit, static_cast<std::uint8_t>(instance),
                         static_cast<int>(*word >> bit & 1)};
      if (!SetEngineAlarm(device, alarm, stands)) continue;
      decoded.isNews = true;
      if (alarm.IsActive()) decoded.newAlarms.push_back(alarm);
    }
  }
}

/** Our trim tab sensors tell of their calibration in a byte that others leave unused. */
tDeviceState StateOfTrimTabs(const tN2kMessage& message) {
  const auto status = message.Field<std::uint8_t>(2);
  if (!status) return tDeviceState::Ok;
  if ((*status & 0x0F) == 0) return tDeviceState::Uncalibrated;
  return *status & 2 ? tDeviceState::Calibrating : tDeviceState::Ok;
}

}  // namespace

bool IsSensorPgn(std::uint32_t pgn) { return RowOf(pgn) != nullptr; }

tDecoded DecodeN2kPgn(const tN2kMessage& message, tN2kDevice& device) {
  tDecoded decoded;
  const tMessageRow* row = RowOf(message.pgn);
  if (!row) return decoded;
  const auto instance = row->instance.Exist() ? row->instance.In(message) : 0;

  tDeviceState state = instance ? tDeviceState::Ok : tDeviceState::Unconfigured;
  if (message.pgn == kTrimTabsPgn) state = StateOfTrimTabs(message);
  decoded.isNews = std::exchange(device.state, state) != state;
  if (device.ident.devicetype == kUnknownDevice && !device.IsOwnProduct()) {
    device.ident.devicetype = row->sender;
  }
  if (!instance) return decoded;

  if (row->isInstanceOfDevice) {
    const bool isKnown = *instance != row->instance.Unknown();
    device.instance = isKnown ? static_cast<std::uint8_t>(*instance) : tN2kDevice().instance;
  }
  decoded.readings = Readings(message, *row, static_cast<int>(*instance));
  for (const tDataValue& reading : decoded.readings)
    decoded.isNews |= device.values.Refresh(reading);
  // What the device tells better in another message is not for others either.
  std::erase_if(decoded.readings, [&](const tDataValue& reading) {
    return device.values.Reading(reading.ident).value_or(reading.value) != reading.value;
  });
  TakeWarnings(message, static_cast<int>(*instance), device, decoded);
  return decoded;
}
