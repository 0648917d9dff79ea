#include "nav/nmea0183/waypoint_sentences.h"

#include <algorithm>
#include <iterator>

#include "core/text/translate.h"
#include "nav/nmea0183/sentences.h"
#include "userdata/vessel_call.h"

namespace {

/** Of a format or a category. */
constexpr const char* kDistress = "12";

struct tNature {
  int code;
  const char* english;
};
constexpr tNature kNatures[] = {
    {0, "Fire, explosion"},
    {1, "Flooding"},
    {2, "Collision"},
    {3, "Grounding"},
    {4, "Listing, in danger of capsizing"},
    {5, "Sinking"},
    {6, "Disabled and adrift"},
    {8, "Abandoning Ship"},
    {9, "Piracy/Armed robbery attack"},
    {10, "Man Over Board"},
    {12, "EPIRB emission"},
};

const char* NatureOf(std::string_view code) {
  const auto row = std::ranges::find(kNatures, tNmeaFields::DigitsIn(code), &tNature::code);
  return row == std::end(kNatures) ? kUntoldNeed : row->english;
}

constexpr int kRefinedPosition = 0;
/** Items that become a line of the comment. */
constexpr struct {
  int code;
  const char* english;
  bool hasTenths;  // nobody needs them here
} kComments[] = {
    {2, "Vessel Speed:  %s Knots", true},
    {3, "Vessel Course(true):  %s Degs", true},
    {6, "Number of People on vessel:  %s", false},
};

constexpr const char* kWholeMinutes = "00000000";

/** "QAAaaOOOoo" of a call: a digit whose bits say south (2) and west (1), and whole minutes. Then the
 *  ten-thousandths of both, "aaaaoooo", which only an expansion tells. */
std::optional<tLatLon> CallPosition(std::string_view text) {
  if (text.size() != 18) return std::nullopt;
  const auto part = [&](int from, int count) {
    return tNmeaFields::DigitsIn(text.substr(from, count)).value_or(99999);
  };
  const int quadrant = part(0, 1);
  const int latitude = part(1, 2), latitudeMinutes = part(3, 2);
  const int longitude = part(5, 3), longitudeMinutes = part(8, 2);
  const int latitudeRest = part(10, 4), longitudeRest = part(14, 4);
  if (quadrant > 9 || latitude > 89 || latitudeMinutes > 60 || longitude > 180 ||
      longitudeMinutes > 60 || latitudeRest > 9999 || longitudeRest > 9999) {
    return std::nullopt;
  }
  tLatLon position = tLatLon::Degrees(latitude + (latitudeMinutes + latitudeRest * 1e-4) / 60,
                                      longitude + (longitudeMinutes + longitudeRest * 1e-4) / 60);
  if (quadrant & 2) position.lat = -position.lat;
  if (quadrant & 1) position.lon = -position.lon;
  return position;
}

/** "hhmm", without a day: what would be far ahead was yesterday. */
std::int32_t TimeOfCall(const std::string& text, const tDateTime& now) {
  const std::int32_t heard = now.ToSeconds();
  tDateTime time = now;
  if (text.size() != 4 || !tNmeaFields::TimeIn(text + "00", time)) return heard;
  const std::int32_t called = time.ToSeconds();
  return called - heard > kSecondsPerDay / 2 ? called - kSecondsPerDay : called;
}

}  // namespace

std::optional<tString> VesselNumber(std::string_view text) {
  constexpr int kDigits = 9;
  const bool isNumber =
      !text.empty() && text.find_first_not_of("0123456789") == std::string_view::npos;
  return isNumber ? std::optional(tString(text.substr(0, kDigits))) : std::nullopt;
}

tDscResult DecodeDscCall(tDscCall& call, std::string_view sentence, const tDateTime& now) {
  const auto heard = ReadSentence<tDsc>(sentence);
  const auto sender = VesselNumber(heard.mmsi);
  const auto position = CallPosition(heard.position + kWholeMinutes);
  if (!sender || !position) return tDscResult::Nothing;
  const auto otherVessel = VesselNumber(heard.vessel);
  const bool isDistress = otherVessel || heard.category == kDistress;

  call.sender = *sender;
  call.position = heard.position;
  tWaypoint& waypoint = call.waypoint;
  waypoint.position = tMercatorPoint(*position);
  waypoint.altitude = 0;
  waypoint.depth = tWaypoint::kNoDepth;
  waypoint.name = otherVessel.value_or(*sender);
  waypoint.kind = tWaypointKind::User;
  waypoint.symbol = isDistress ? tWaypoint::kDistressSymbol : tWaypoint::kCallSymbol;
  waypoint.time = TimeOfCall(heard.time, now);
  const std::string& nature = otherVessel ? heard.vesselNature : heard.nature;
  const bool tellsNature = isDistress || heard.format == kDistress;
  if (tellsNature && nature.size() == 2) waypoint.comment = Tr(NatureOf(nature));
  return heard.isExpanded ? tDscResult::MoreFollows : tDscResult::Complete;
}

tDscResult DecodeDscExpansion(tDscCall& call, std::string_view sentence) {
  const auto expansion = ReadSentence<tDse>(sentence);
  tWaypoint& waypoint = call.waypoint;
  const auto about = VesselNumber(expansion.mmsi);
  if (about != waypoint.name && about != call.sender) return tDscResult::Nothing;
  for (const auto& item : expansion.items) {
    if (item.code == kRefinedPosition) {
      const auto exact = CallPosition(call.position + item.data);
      if (exact) waypoint.position = tMercatorPoint(*exact);
    }
    for (const auto& comment : kComments) {
      if (comment.code != item.code) continue;
      std::string shown = item.data;
      if (comment.hasTenths && !shown.empty()) shown.pop_back();
      if (!shown.empty()) waypoint.comment += "\n" + Tr(comment.english, {shown});
    }
  }
  return expansion.number < expansion.total ? tDscResult::MoreFollows : tDscResult::Complete;
}

bool DecodeWplSentence(tWaypoint& waypoint, std::string_view sentence, const tDateTime& now) {
  const auto received = ReadSentence<tWpl>(sentence);
  if (!received.position) return false;
  waypoint = {};
  waypoint.position = tMercatorPoint(*received.position);
  waypoint.altitude = 0;
  waypoint.name = tString::FromMarkupText(received.name);
  waypoint.time = now.ToSeconds();
  return true;
}
