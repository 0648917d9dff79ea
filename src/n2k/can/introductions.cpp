#include "n2k/can/introductions.h"

#include <algorithm>

namespace {

constexpr std::size_t kTextBytes = 32;
constexpr std::size_t kPairCountAt = 10;

/** The fields of a NAME as group functions number them. The unique number is not to be asked for. */
struct tNameField {
  int number;
  int first;
  int bits;
};
constexpr int kUniqueNumberField = 1;
constexpr tNameField kNameFields[] = {{2, 21, 11}, {3, 32, 3}, {4, 35, 5}, {5, 40, 8},
                                      {7, 49, 7},  {8, 56, 4}, {9, 60, 3}};

enum tVerdict { kFits = 0, kInvalidField = 1, kOtherValue = 3 };

/** Of the pair of field number and value at `at`, which moves on to the next. */
tVerdict JudgePair(const tN2kMessage& request, std::size_t& at, std::uint64_t name) {
  const int number = request.Raw<std::uint8_t>(at++).value_or(0);
  const auto field = std::ranges::find(kNameFields, number, &tNameField::number);
  if (field == std::end(kNameFields)) {
    at += number == kUniqueNumberField ? 3 : 1;
    return kInvalidField;
  }
  const auto value = request.Bits(at, 0, field->bits);
  at += static_cast<std::size_t>(field->bits + 7) / 8;
  if (!value) return kInvalidField;
  return *value == (name >> field->first & ((1U << field->bits) - 1)) ? kFits : kOtherValue;
}

bool WantsInterval(const tN2kMessage& request) {
  const auto isUnset = [](std::uint8_t byte) { return byte == 0 || byte == 0xFF; };
  return request.Raw<std::uint32_t>(4) != 0xFFFFFFFF ||
         !std::ranges::all_of(request.Bytes().subspan(8, 2), isUnset);
}

tN2kMessage PgnList(int function, std::initializer_list<tPgn> pgns, std::uint8_t to) {
  tN2kMessage list({kPgnListPgn, 6, to});
  list.Byte(function);
  for (const tPgn pgn : {kAcknowledgementPgn, kRequestPgn, kTransportDataPgn, kTransportControlPgn,
                         kAddressClaimPgn}) {
    list.PutPgn(pgn);
  }
  for (const tPgn pgn : pgns) list.PutPgn(pgn);
  return list;
}

}  // namespace

std::uint64_t tNameFields::ToWire() const {
  constexpr int kChoosesItsAddress = 1;
  const auto at = [](int first, int bits, int value) {
    return (static_cast<std::uint64_t>(value) & ((1U << bits) - 1)) << first;
  };
  return (uniqueNumber & 0x1FFFFF) | at(21, 11, manufacturer) | at(32, 8, deviceInstance) |
         at(40, 8, function) | at(49, 7, deviceClass) | at(56, 4, systemInstance) |
         at(60, 3, kMarineIndustry) | at(63, 1, kChoosesItsAddress);
}

tN2kMessage ProductInformation(const tNodeIdentity& identity) {
  constexpr int kDatabaseVersion = 1200;
  constexpr int kCertificationLevel = 1;
  constexpr int kLoadEquivalency = 1;
  return tN2kMessage({kProductInformationPgn})
      .Put<std::uint16_t>(kDatabaseVersion)
      .Put<std::uint16_t>(identity.productCode)
      .PutText(identity.model, kTextBytes)
      .PutText(identity.softwareVersion, kTextBytes)
      .PutText("1.0.0", kTextBytes)
      .PutText(std::to_string(identity.serialNumber), kTextBytes)
      .Byte(kCertificationLevel)
      .Byte(kLoadEquivalency);
}

tN2kMessage TransmitList(std::uint8_t to) {
  return PgnList(0,
                 {kPgnListPgn, kProductInformationPgn, kSpeedPgn, kDepthPgn, kCrossTrackPgn,
                  kNavigationDataPgn},
                 to);
}

tN2kMessage ReceiveList(std::uint8_t to) {
  // clang-format off
  return PgnList(1, {
      kGroupFunctionPgn, kPgnListPgn, kSystemTimePgn, kProductInformationPgn, kRudderPgn, kHeadingPgn,
      kRateOfTurnPgn, kAttitudePgn, kVariationPgn, kEngineRapidPgn, kEngineDynamicPgn,
      kTransmissionPgn, kEngineStaticPgn, kFluidLevelPgn, kBatteryPgn, kSpeedPgn, kDepthPgn,
      kRapidPositionPgn, kCourseAndSpeedPgn, kGnssPositionPgn, kDilutionPgn, kSatellitesPgn,
      kWaypointListPgn, kWindPgn, kWeatherPgn, kEnvironmentPgn, kTrimTabsPgn, kDirectionDataPgn}, to);
  // clang-format on
}

tN2kMessage Refusal(std::uint32_t pgn, std::uint8_t to) {
  constexpr int kNegative = 1;
  return tN2kMessage({kAcknowledgementPgn, 6, to}).Byte(kNegative).Unused(4).PutPgn(pgn);
}

bool IsNameRequest(const tN2kMessage& message) {
  constexpr int kRequest = 0;
  return message.pgn == kGroupFunctionPgn && message.Size() > kPairCountAt &&
         message.Bytes()[0] == kRequest && message.Bits(1, 0, 24) == kAddressClaimPgn;
}

std::optional<tN2kMessage> ObjectionTo(const tN2kMessage& nameRequest, std::uint64_t name) {
  constexpr int kAcknowledge = 2;
  constexpr int kIntervalRefused = 0x30;
  const int pairs = nameRequest.Bytes()[kPairCountAt];
  bool objects = WantsInterval(nameRequest);
  tN2kMessage answer({kGroupFunctionPgn, 3, nameRequest.source});
  answer.Byte(kAcknowledge)
      .PutPgn(kAddressClaimPgn)
      .Byte(objects ? kIntervalRefused : 0)
      .Byte(pairs);

  std::size_t at = kPairCountAt + 1;
  const auto next = [&] {
    const tVerdict verdict = JudgePair(nameRequest, at, name);
    objects |= verdict != kFits;
    return static_cast<int>(verdict);
  };
  for (int pair = 0; pair < pairs; pair += 2) {
    const int first = next();
    answer.Nibbles(first, pair + 1 < pairs ? next() : 0x0F);
  }
  return objects ? std::optional(answer) : std::nullopt;
}
