#include "n2k/can/pgn.h"

#include <algorithm>

namespace {

// clang-format off
constexpr std::uint32_t kFastPackets[] = {
    kCommandedAddressPgn, kGroupFunctionPgn, kPgnListPgn, kProductInformationPgn, kEngineDynamicPgn,
    kEngineStaticPgn, kGnssPositionPgn, kNavigationDataPgn, kSatellitesPgn, kWaypointListPgn,
    kDirectionDataPgn, kMakerProductPgn, kImagePacketPgn, kImageOfferPgn, kSerialNumberPgn,
    kEngineInstancePgn, kEngineSettingsPgn, kFuelUsedPgn, kVesselLayoutPgn, kSetVesselLayoutPgn,
    kTankCommandPgn, kFuelFlowCommandPgn, kFluidWarningPgn};

constexpr std::uint32_t kAccepted[] = {
    kAcknowledgementPgn, kRequestPgn, kTransportDataPgn, kTransportControlPgn, kAddressClaimPgn,
    kCommandedAddressPgn, kSensorTemperaturePgn, kBacklightPgn, kClearFluidWarningPgn,
    kGpsSettingsPgn, kGroupFunctionPgn, kPgnListPgn, kSystemTimePgn, kProductInformationPgn,
    kRudderPgn, kHeadingPgn, kRateOfTurnPgn, kAttitudePgn, kVariationPgn, kEngineRapidPgn,
    kEngineDynamicPgn, kTransmissionPgn, kEngineStaticPgn, kFluidLevelPgn, kBatteryPgn, kSpeedPgn,
    kDepthPgn, kRapidPositionPgn, kCourseAndSpeedPgn, kGnssPositionPgn, kDilutionPgn,
    kSatellitesPgn, kWaypointListPgn, kWindPgn, kWeatherPgn, kEnvironmentPgn, kTemperaturePgn,
    kHumidityPgn, kPressurePgn, kTrimTabsPgn, kDirectionDataPgn, kMakerProductPgn, kImagePacketPgn,
    kImageOfferPgn, kImageStatusPgn, kSerialNumberPgn, kEngineInstancePgn, kEngineSettingsPgn,
    kFuelUsedPgn, kVesselLayoutPgn, kSetVesselLayoutPgn, kFluidWarningPgn};
// clang-format on
static_assert(std::ranges::is_sorted(kFastPackets) && std::ranges::is_sorted(kAccepted));

}  // namespace

bool IsFastPacket(std::uint32_t pgn) { return std::ranges::binary_search(kFastPackets, pgn); }
bool IsAccepted(std::uint32_t pgn) { return std::ranges::binary_search(kAccepted, pgn); }
