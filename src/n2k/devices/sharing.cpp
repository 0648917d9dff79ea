#include "n2k/devices/sharing.h"

#include <cmath>

#include "core/text/utf8.h"
#include "graphics/graphics.h"
#include "n2k/can/maker_messages.h"
#include "n2k/can/standard_messages.h"
#include "n2k/can/wire_units.h"
#include "n2k/devices/device_manager.h"
#include "nav/gps/gps.h"
#include "nav/serial/tell_gps.h"
#include "userdata/settings/network.h"
#include "userdata/user_symbols.h"

namespace {

constexpr int kFullLevel = 100;
constexpr int kLevelsAStep = 10;
constexpr int kBrightest = 10;

/** In 8 bits with the unit's markup, or in the 16 of Unicode, by the byte in front. */
tString NameAt(const tN2kMessage& list, std::size_t at, std::size_t bytes) {
  constexpr int kSixteenBitText = 0;
  if (list.Raw<std::uint8_t>(at) != kSixteenBitText) {
    return tString::FromMarkupText(list.Text(at + 1, bytes));
  }
  std::string name;
  for (std::size_t done = 0; done + 1 < bytes; done += 2) {
    const char32_t letter = list.Field<std::uint16_t>(at + 1 + done).value_or(0);
    if (letter == 0) break;
    AppendCodePoint(name, letter);
  }
  return name;
}

/** Moves `at` behind the entry. Nothing for one without a proper position. */
std::optional<tWaypoint> ReadWaypoint(const tN2kMessage& list, std::size_t& at) {
  const int number = list.Raw<std::uint16_t>(at).value_or(0);
  // The length counts itself and the byte that tells the kind of text.
  const std::size_t nameBytes = list.Raw<std::uint8_t>(at + 2).value_or(0);
  const std::size_t nameAt = at + 3;
  const std::size_t positionAt = at + 2 + nameBytes;
  at = nameBytes < 2 ? list.Size() : positionAt + 8;
  const auto latitude = list.Field<std::int32_t>(positionAt);
  const auto longitude = list.Field<std::int32_t>(positionAt + 4);
  if (nameBytes < 2 || !latitude || !longitude) return std::nullopt;
  const tLatLon position(*latitude * wire::kPositionStep, *longitude * wire::kPositionStep);
  if (std::abs(position.lat) > kHalfPi || std::abs(position.lon) > kPi) return std::nullopt;

  tWaypoint waypoint;
  waypoint.position = tMercatorPoint(position);
  waypoint.name = NameAt(list, nameAt, nameBytes - 2);
  waypoint.time = GPS().Utc();
  waypoint.symbol = static_cast<std::uint16_t>(number);
  const bool isUsers = number >= kFirstUserSymbol && number <= kLastUserSymbol;
  // Another make's waypoint may have the number and the name "001". Some displays pass on the 0 that
  // radios send behind a vessel's number.
  const std::string name = waypoint.name.ToUtf8();
  const bool isVessel = name.size() == 9 || (name.size() == 10 && name.ends_with('0'));
  const auto vessel = waypoint.IsCall() && isVessel ? VesselNumber(name) : std::nullopt;
  if (vessel) waypoint.name = *vessel;
  if (!isUsers && !vessel) waypoint.symbol = tWaypoint::kDefaultSymbol;
  return waypoint;
}

}  // namespace

void ShareWaypoint(const tWaypoint& waypoint) {
  if (kWaypointSharing.Load().on) N2kSend(WaypointMessage(waypoint));
}

void TakeSharedWaypoints(const tN2kMessage& list) {
  if (!kWaypointSharing.Load().on) return;
  std::size_t at = 10;
  for (int left = list.Field<std::uint16_t>(2).value_or(0); left > 0 && at < list.Size(); --left) {
    if (const auto waypoint = ReadWaypoint(list, at)) TellGps<tSharedWaypointMail>(*waypoint);
  }
}

void tBacklightSharer::OnMessage(const tN2kMessage& message) {
  const auto level = message.Field<std::uint8_t>(2);
  if (!level || !kBacklightSharing.Load().on) return;
  // The two highest steps are both told as the full level.
  brightness = *level >= kFullLevel ? kBrightest : std::max(*level / kLevelsAStep - 1, 0);
  tScreenOptions options = tGraphics::GetScreenOptions();
  options.brightness = static_cast<std::int16_t>(*brightness);
  tGraphics::SetScreenOptions(options);
}

void tBacklightSharer::Look() {
  const int now = tGraphics::GetScreenOptions().brightness;
  if (std::exchange(brightness, now).value_or(now) == now || !kBacklightSharing.Load().on) return;
  N2kSend(BacklightMessage(std::min((now + 1) * kLevelsAStep, kFullLevel)));
}
