#include "n2k/can/pgn.h"

#include <algorithm>

namespace {

struct tMessageKind {
  std::uint32_t pgn = 0;
  bool isAccepted = false;
  bool isFastPacket = false;
};
constexpr bool kTaken = true, kOnlySent = false, kFast = true;

constexpr tMessageKind kKinds[] = {
    {kAcknowledgementPgn, kTaken},
    {kRequestPgn, kTaken},
    {kTransportDataPgn, kTaken},
    {kTransportControlPgn, kTaken},
    {kAddressClaimPgn, kTaken},
    {kCommandedAddressPgn, kTaken, kFast},
    {kSensorTemperaturePgn, kTaken},
    {kBacklightPgn, kTaken},
    {kClearFluidWarningPgn, kTaken},
    {kGpsSettingsPgn, kTaken},
    {kGroupFunctionPgn, kTaken, kFast},
    {kPgnListPgn, kTaken, kFast},
    {kSystemTimePgn, kTaken},
    {kProductInformationPgn, kTaken, kFast},
    {kRudderPgn, kTaken},
    {kHeadingPgn, kTaken},
    {kRateOfTurnPgn, kTaken},
    {kAttitudePgn, kTaken},
    {kVariationPgn, kTaken},
    {kEngineRapidPgn, kTaken},
    {kEngineDynamicPgn, kTaken, kFast},
    {kTransmissionPgn, kTaken},
    {kEngineStaticPgn, kTaken, kFast},
    {kFluidLevelPgn, kTaken},
    {kBatteryPgn, kTaken},
    {kSpeedPgn, kTaken},
    {kDepthPgn, kTaken},
    {kRapidPositionPgn, kTaken},
    {kCourseAndSpeedPgn, kTaken},
    {kGnssPositionPgn, kTaken, kFast},
    {kNavigationDataPgn, kOnlySent, kFast},
    {kDilutionPgn, kTaken},
    {kSatellitesPgn, kTaken, kFast},
    {kWaypointListPgn, kTaken, kFast},
    {kWindPgn, kTaken},
    {kWeatherPgn, kTaken},
    {kEnvironmentPgn, kTaken},
    {kTemperaturePgn, kTaken},
    {kHumidityPgn, kTaken},
    {kPressurePgn, kTaken},
    {kTrimTabsPgn, kTaken},
    {kDirectionDataPgn, kTaken, kFast},
    {kMakerProductPgn, kTaken, kFast},
    {kImagePacketPgn, kTaken, kFast},
    {kImageOfferPgn, kTaken, kFast},
    {kImageStatusPgn, kTaken},
    {kSerialNumberPgn, kTaken, kFast},
    {kEngineInstancePgn, kTaken, kFast},
    {kEngineSettingsPgn, kTaken, kFast},
    {kFuelUsedPgn, kTaken, kFast},
    {kVesselLayoutPgn, kTaken, kFast},
    {kSetVesselLayoutPgn, kTaken, kFast},
    {kTankCommandPgn, kOnlySent, kFast},
    {kFuelFlowCommandPgn, kOnlySent, kFast},
    {kFluidWarningPgn, kTaken, kFast},
};
static_assert(std::ranges::is_sorted(kKinds, {}, &tMessageKind::pgn),
              "in the order of their numbers");

tMessageKind KindOf(std::uint32_t pgn) {
  const auto kind = std::ranges::lower_bound(kKinds, pgn, {}, &tMessageKind::pgn);
  return kind != std::end(kKinds) && kind->pgn == pgn ? *kind : tMessageKind();
}

}  // namespace

bool IsFastPacket(std::uint32_t pgn) { return KindOf(pgn).isFastPacket; }
bool IsAccepted(std::uint32_t pgn) { return KindOf(pgn).isAccepted; }
