#pragma once

#include <cstdint>

/** The parameter group numbers of the messages that the unit sends or takes. */
enum tPgn : std::uint32_t {
  // ISO 11783
  kAcknowledgementPgn = 59392,
  kRequestPgn = 59904,
  kTransportDataPgn = 60160,
  kTransportControlPgn = 60416,
  kAddressClaimPgn = 60928,
  kCommandedAddressPgn = 65240,

  // NMEA 2000
  kGroupFunctionPgn = 126208,
  kPgnListPgn = 126464,
  kSystemTimePgn = 126992,
  kProductInformationPgn = 126996,
  kRudderPgn = 127245,
  kHeadingPgn = 127250,
  kRateOfTurnPgn = 127251,
  kAttitudePgn = 127257,
  kVariationPgn = 127258,
  kEngineRapidPgn = 127488,
  kEngineDynamicPgn = 127489,
  kTransmissionPgn = 127493,
  kEngineStaticPgn = 127498,
  kFluidLevelPgn = 127505,
  kBatteryPgn = 127508,
  kSpeedPgn = 128259,
  kDepthPgn = 128267,
  kRapidPositionPgn = 129025,
  kCourseAndSpeedPgn = 129026,
  kGnssPositionPgn = 129029,
  kCrossTrackPgn = 129283,
  kNavigationDataPgn = 129284,
  kDilutionPgn = 129539,
  kSatellitesPgn = 129540,
  kWaypointListPgn = 130074,
  kWindPgn = 130306,
  kWeatherPgn = 130310,
  kEnvironmentPgn = 130311,
  kTemperaturePgn = 130312,
  kHumidityPgn = 130313,
  kPressurePgn = 130314,
  kTrimTabsPgn = 130576,
  kDirectionDataPgn = 130577,

  // Our own, which begin with kMakerHeader. Other makers use the same numbers for other things.
  kSensorTemperaturePgn = 65285,
  kTemperatureCommandPgn = 65287,
  kTrimTabCommandPgn = 65289,
  kSpeedCommandPgn = 65290,
  kBacklightPgn = 65291,
  kClearFluidWarningPgn = 65292,
  kGpsSettingsPgn = 65293,
  kMakerProductPgn = 130817,
  kImagePacketPgn = 130818,
  kImageOfferPgn = 130819,
  kImageStatusPgn = 130820,
  kSerialNumberPgn = 130828,
  kEngineInstancePgn = 130830,
  kEngineSettingsPgn = 130831,
  kFuelUsedPgn = 130832,
  kVesselLayoutPgn = 130834,
  kSetVesselLayoutPgn = 130835,
  kTankCommandPgn = 130836,
  kFuelFlowCommandPgn = 130837,
  kFluidWarningPgn = 130838,
};

constexpr int kMakerCode = 2020;
constexpr int kMarineIndustry = 4;
constexpr std::uint16_t kMakerHeader = kMakerCode | kMarineIndustry << 13;
/** In the unit's product information, and in the software that is meant for it. */
constexpr std::uint16_t kUnitProductCode = 81;

constexpr std::uint8_t kLastAddress = 251;
/** Of a node that found every address taken. */
constexpr std::uint8_t kNullAddress = 254;
constexpr std::uint8_t kEverybody = 255;

/** Such a message names its receiver in the identifier; all others are for everybody. */
constexpr bool IsAddressed(std::uint32_t pgn) { return (pgn >> 8 & 0xFF) < 240; }
constexpr bool IsProprietary(std::uint32_t pgn) { return (pgn >> 8 & 0xFF) == 0xFF; }

/** Whether it travels as a row of frames, however short it is. */
bool IsFastPacket(std::uint32_t pgn);
/** Whether the unit takes it from the bus. */
bool IsAccepted(std::uint32_t pgn);
