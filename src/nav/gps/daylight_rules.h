#pragma once

#include <cstdint>
#include <span>

#include "userdata/settings/time_zone.h"

struct tDaylightRule {
  const char* name;
  tDstRule rule;
};

/** What countries do, for the user to choose from. The place in this list is what settings keep. */
std::span<const tDaylightRule> DaylightRules();
/** That of a row of the list as it was or is in a year. Where there was none, it begins and ends on the
 *  same day. */
const tDstRule& DaylightRuleOf(int selection, int year);

/** Seconds that the clocks are ahead of standard time by the user's choice. That is `zone` seconds ahead
 *  of UTC. */
std::int32_t DaylightSaving(const tTimeZoneSettings& choice, const tDateTime& standardTime,
                            std::int32_t zone);
