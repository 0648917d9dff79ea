#include "nav/gps/daylight_rules.h"

namespace {

using enum tDstChange::tKind;
enum { Sunday, Thursday = 4, Friday, Saturday };

/** Weekday, on or after which day, month. */
constexpr tDaylightRule kRules[] = {
    {"United States", {{First, Sunday, 1, 4}, {Last, Sunday, 1, 10}, 2}},
    {"European Union", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 1}},
    {"United Kingdom", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 1}},
    {"Canada", {{First, Sunday, 1, 4}, {Last, Sunday, 1, 10}, 2}},
    {"Mexico", {{First, Sunday, 1, 4}, {Last, Sunday, 1, 10}, 2}},
    {"Australia", {{Last, Sunday, 1, 10}, {Last, Sunday, 1, 3}, 2}},
    {"Australia - Tasmania", {{First, Sunday, 1, 10}, {Last, Sunday, 1, 3}, 2}},
    {"Brazil", {{First, Sunday, 1, 10}, {Last, Sunday, 1, 2}, 2}},
    {"Chile", {{Second, Saturday, 1, 10}, {Second, Saturday, 1, 3}, 0}},
    {"Cuba", {{DateItself, Sunday, 1, 4}, {Last, Sunday, 1, 10}, 2}},
    {"Egypt", {{Last, Friday, 1, 4}, {Last, Thursday, 1, 9}, 2}},
    {"Falklands", {{First, Sunday, 8, 9}, {First, Sunday, 6, 4}, 2}},
    {"Fiji", {{First, Sunday, 1, 11}, {Last, Sunday, 1, 2}, 2}},
    {"Former states of USSR", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 2}},
    {"Greenland", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 1}},
    {"Iraq", {{DateItself, Sunday, 1, 4}, {DateItself, Sunday, 1, 10}, 2}},
    {"Israel", {{First, Friday, 1, 4}, {First, Friday, 1, 9}, 2}},
    {"Lebanon, Kirgizstan", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 10}, 2}},
    {"Mongolia", {{Last, Sunday, 1, 3}, {Last, Sunday, 1, 9}, 2}},
    {"Namibia", {{First, Sunday, 1, 9}, {First, Sunday, 1, 4}, 2}},
    {"New Zealand", {{First, Sunday, 1, 10}, {Third, Sunday, 1, 3}, 2}},
    {"Palestine", {{First, Friday, 15, 4}, {First, Friday, 15, 10}, 2}},
    {"Paraguay", {{First, Sunday, 1, 10}, {Last, Saturday, 1, 2}, 2}},
    {"Syria", {{DateItself, Sunday, 1, 4}, {DateItself, Sunday, 1, 10}, 2}},
    {"Tonga", {{First, Saturday, 1, 10}, {First, Saturday, 15, 4}, 2}},
    {"United States 2007", {{Second, Sunday, 1, 3}, {First, Sunday, 1, 11}, 2}},
};
constexpr int kUnitedStates = 0;
constexpr int kUnitedStates2007 = 25;

}  // namespace

std::span<const tDaylightRule> DaylightRules() {
  return std::span(kRules).first(kUnitedStates2007);
}

const tDaylightRule& DaylightRuleOf(int selection, int year) {
  return kRules[selection == kUnitedStates && year >= 2007 ? kUnitedStates2007 : selection];
}

std::int32_t DaylightSaving(const tTimeZoneSettings& choice, const tDateTime& standardTime) {
  if (choice.selection == choice.kOwnRule)
    return DaylightSavingOffset(standardTime, choice.ownRule);
  if (choice.selection < 0 || choice.selection >= std::ssize(kRules)) return 0;
  return DaylightSavingOffset(standardTime,
                              DaylightRuleOf(choice.selection, standardTime.year).rule);
}
