#include "nav/gps/daylight_rules.h"

#include <string_view>

namespace {

using enum tDstChange::tKind;
enum { Sunday, Thursday = 4, Friday, Saturday };

/** Weekday, on or after which day, month; the hours, where the clocks do not go back at 2. */
constexpr tDaylightRule kRules[] = {
    {"United States", {{First, Sunday, 1, 4}, {Last, Sunday, 1, 10}, 2}},
    {"European Union", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 1, 1, true}},
    {"United Kingdom", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 1, 1, true}},
    {"Canada", {{First, Sunday, 1, 4}, {Last, Sunday, 1, 10}, 2}},
    {"Mexico", {{First, Sunday, 1, 4}, {Last, Sunday, 1, 10}, 2}},
    {"Australia", {{Last, Sunday, 1, 10}, {Last, Sunday, 1, 3}, 2, 3}},
    {"Australia - Tasmania", {{First, Sunday, 1, 10}, {Last, Sunday, 1, 3}, 2, 3}},
    {"Brazil", {{First, Sunday, 1, 10}, {Last, Sunday, 1, 2}, 2}},
    {"Chile", {{Second, Saturday, 1, 10}, {Second, Saturday, 1, 3}, 0, 0}},
    {"Cuba", {{DateItself, Sunday, 1, 4}, {Last, Sunday, 1, 10}, 2}},
    {"Egypt", {{Last, Friday, 1, 4}, {Last, Thursday, 1, 9}, 2}},
    {"Falklands", {{First, Sunday, 8, 9}, {First, Sunday, 6, 4}, 2}},
    {"Fiji", {{First, Sunday, 1, 11}, {Last, Sunday, 1, 2}, 2, 3}},
    {"Former states of USSR", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 2, 3}},
    {"Greenland", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 1, 1, true}},
    {"Iraq", {{DateItself, Sunday, 1, 4}, {DateItself, Sunday, 1, 10}, 2}},
    {"Israel", {{First, Friday, 1, 4}, {First, Friday, 1, 9}, 2}},
    {"Lebanon, Kirgizstan", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 2}},
    {"Mongolia", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 9}, 2}},
    {"Namibia", {{First, Sunday, 1, 9}, {First, Sunday, 1, 4}, 2}},
    {"New Zealand", {{First, Sunday, 1, 10}, {Third, Sunday, 1, 3}, 2, 3}},
    {"Palestine", {{First, Friday, 15, 4}, {First, Friday, 15, 10}, 2}},
    {"Paraguay", {{First, Sunday, 1, 10}, {Last, Saturday, 1, 2}, 2}},
    {"Syria", {{DateItself, Sunday, 1, 4}, {DateItself, Sunday, 1, 10}, 2}},
    {"Tonga", {{First, Saturday, 1, 10}, {First, Saturday, 15, 4}, 2}},
};

constexpr tDstRule kNorthAmerica{{Second, Sunday, 1, 3}, {First, Sunday, 1, 11}, 2};
constexpr tDstRule kAustralia{{First, Sunday, 1, 10}, {First, Sunday, 1, 4}, 2, 3};
constexpr tDstRule kNone{{DateItself, Sunday, 1, 1}, {DateItself, Sunday, 1, 1}};

/** What countries have decided since, and the year from which it holds. */
constexpr struct {
  std::string_view country;
  int since;
  tDstRule rule;
} kLaterRules[] = {
    {"United States", 2007, kNorthAmerica},
    {"Canada", 2007, kNorthAmerica},
    {"Mexico", 2023, kNone},
    {"Australia", 2008, kAustralia},
    {"Australia - Tasmania", 2008, kAustralia},
    {"Brazil", 2008, {{Third, Sunday, 1, 10}, {Third, Sunday, 1, 2}, 0, 0}},
    {"Brazil", 2019, kNone},
    {"Chile", 2019, {{First, Sunday, 2, 9}, {First, Sunday, 2, 4}, 0, 0}},
    {"Cuba", 2013, {{Second, Sunday, 1, 3}, {First, Sunday, 1, 11}, 0, 1}},
    {"Egypt", 2011, kNone},
    {"Egypt", 2023, {{Last, Friday, 1, 4}, {First, Friday, 26, 10}, 0, 0}},
    {"Falklands", 2011, kNone},
    {"Fiji", 2021, kNone},
    {"Former states of USSR", 2011, kNone},
    {"Iraq", 2008, kNone},
    {"Israel", 2013, {{First, Friday, 23, 3}, {Last, Sunday, 1, 10}, 2}},
    {"Lebanon, Kirgizstan", 2006, {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 0, 0}},
    {"Mongolia", 2007, kNone},
    {"Namibia", 2018, kNone},
    {"New Zealand", 2008, {{Last, Sunday, 1, 9}, {First, Sunday, 1, 4}, 2, 3}},
    {"Palestine", 2016, {{First, Saturday, 24, 3}, {First, Saturday, 24, 10}, 2}},
    {"Paraguay", 2025, kNone},
    {"Syria", 2023, kNone},
    {"Tonga", 2002, kNone},
};

}  // namespace

std::span<const tDaylightRule> DaylightRules() { return kRules; }

const tDstRule& DaylightRuleOf(int selection, int year) {
  const tDaylightRule& first = kRules[selection];
  const tDstRule* rule = &first.rule;
  for (const auto& later : kLaterRules) {
    if (later.country == first.name && later.since <= year) rule = &later.rule;
  }
  return *rule;
}

std::int32_t DaylightSaving(const tTimeZoneSettings& choice, const tDateTime& standardTime,
                            std::int32_t zone) {
  if (choice.selection == choice.kOwnRule)
    return DaylightSavingOffset(standardTime, choice.ownRule, zone);
  if (choice.selection < 0 || choice.selection >= std::ssize(kRules)) return 0;
  return DaylightSavingOffset(standardTime, DaylightRuleOf(choice.selection, standardTime.year),
                              zone);
}
