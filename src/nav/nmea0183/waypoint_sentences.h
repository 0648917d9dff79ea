#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "core/date_time.h"
#include "userdata/waypoint.h"

/** Waypoints that other instruments send, and distress calls that a radio has heard: those become a
 *  waypoint under the number of the calling vessel. */

enum class tDscResult {
  Nothing,      // unreadable, or about another vessel
  MoreFollows,  // in expansion sentences
  Complete,
};

struct tDscCall {
  tWaypoint waypoint;
  tString sender;        // the vessel, or a coast station that speaks of her
  std::string position;  // as the call tells it
};

/** Nine digits: radios send a 0 behind them. Nothing for a text that is no number. */
std::optional<tString> VesselNumber(std::string_view text);

/** "DSC". A call without a position gives nothing; one without a time came now. */
tDscResult DecodeDscCall(tDscCall& call, std::string_view sentence, const tDateTime& now);
/** "DSE", for the call before it. */
tDscResult DecodeDscExpansion(tDscCall& call, std::string_view sentence);
/** "WPL". False, with nothing changed, when it has no position. */
bool DecodeWplSentence(tWaypoint& waypoint, std::string_view sentence, const tDateTime& now);
