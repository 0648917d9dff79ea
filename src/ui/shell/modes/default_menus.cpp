#include "ui/shell/modes/default_menus.h"

#include "ui/shell/menus/menu_server.h"

namespace {

constexpr int kMain[] = {2, 3, 15, 2000, 2002, 2026, 2021, 1019, 2004, 5, 25, 2005, 2015, 2016, 9};
constexpr int kSystem[] = {2036, 2012, 2013, 4, 28, 2037, 6, 27, 2032, 8, 2041, 10, 1};
constexpr int kGps[] = {2006, 2007, 2011, 2008, 2066, 2010, 2049, 2034, 2063, 2058, 2073};
constexpr int kAlarms[] = {2001, 1017, 24};
constexpr int kTimers[] = {2017, 2018, 2020};
constexpr int kSonar[] = {1018, 1001, 1002, 1003};
constexpr int kN2k[] = {22, 23, 24, 29, 31};
constexpr int kSonarUnitMain[] = {2, 3, 15, 1017, 1016, 1019, 4, 6, 2033, 8, 32, 25, 1};

constexpr tDefaultMenu kMenus[] = {
    {kMainMenu, kMain},     {kSystemMenu, kSystem}, {kGpsMenu, kGps}, {kAlarmsMenu, kAlarms},
    {kTimersMenu, kTimers}, {kSonarMenu, kSonar},   {kN2kMenu, kN2k},
};
constexpr tDefaultMenu kSonarUnitMenus[] = {
    {kMainMenu, kSonarUnitMain}, {kSonarMenu, kSonar}, {kN2kMenu, kN2k}};

}  // namespace

std::span<const tDefaultMenu> DefaultMenus(bool withGps) {
  if (withGps) return kMenus;
  return kSonarUnitMenus;
}
