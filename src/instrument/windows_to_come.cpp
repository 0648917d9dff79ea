#include "instrument/windows_to_come.h"

#include "core/text/translate.h"
#include "ui/toolkit/blank_page.h"
#include "ui/toolkit/window_factory.h"

namespace {

struct tRow {
  int id;
  const char* title;
};

constexpr tRow kPages[] = {
    {2, "Software Update"},      {500, "Gauges"},       {1000, "Sonar Chart"},
    {1001, "Sonar Chart"},       {1002, "Sonar Chart"}, {1003, "Sonar Chart"},
    {1004, "Sonar Chart"},       {1005, "Flasher"},     {1006, "Flasher"},
    {1007, "Temperature Graph"}, {3002, "Map"},         {3003, "Map"},
    {3005, "Steering"},          {4000, "Radar"},
};

constexpr tRow kDialogs[] = {
    {9, "Browse Files"},
    {19, "Check Free Storage"},
    {23, "Overlay Data"},
    {30, "Data Viewer"},
    {47, "Bus Setup"},
    {48, "Fuel Management"},
    {50, "NMEA 2000 Alarms"},
    {58, "Simulators"},
    {59, "Transfer My Data"},
    {1001, "Sonar Features"},
    {1002, "Chart Data Shown"},
    {1003, "Sensitivity"},
    {1004, "Colorline"},
    {1005, "Depth Range"},
    {1006, "Chart Speed"},
    {1007, "Upper And Lower Limits"},
    {1008, "Set Keel Offset"},
    {1009, "Calibrate Water Speed"},
    {1010, "Sonar Alarms"},
    {1013, "Log Sonar Chart Data"},
    {1014, "Sonar Debug"},
    {1015, "Sonar Test"},
    {1016, "Transducer Type"},
    {1017, "Sonar Simulator"},
    {1018, "Ping Speed"},
    {1020, "Flasher Options"},
    {2000, "GPS Alarms"},
    {2001, "Communications Port"},
    {2002, "Coordinate System"},
    {2005, "Datum Selection"},
    {2006, "Edit Route"},
    {2010, "Route Planning"},
    {2014, "GPS Simulator"},
    {2017, "Map Orientation"},
    {2018, "Delete My Icons"},
    {2019, "My Trails"},
    {2024, "Up Timer"},
    {2025, "Down Timer"},
    {2026, "Alarm Clock"},
    {2027, "Trip Calculator"},
    {2028, "DGPS Status"},
    {2029, "Sun/Moon Calculations"},
    {2035, "Map Categories Drawn"},
    {2036, "Map Places"},
    {2037, "My Waypoints"},
    {2038, "Recent Finds"},
    {2040, "Waypoint Information"},
    {2041, "Find Streets"},
    {2044, "Map Data"},
    {2048, "Find Address"},
    {2052, "Highway Exits"},
    {2057, "Power Saving"},
    {2059, "Tides Information"},
    {2060, "Currents Information"},
    {2064, "Coordinate System 2"},
    {4001, "Radar Setup"},
    {4002, "Log Radar Data"},
    {4003, "Radar Alarms"},
    {4004, "Anti-Sea Clutter (STC)"},
    {4005, "Anti-Rain Clutter (FTC)"},
    {4006, "Gain"},
    {4007, "Radar Features"},
    {4008, "Interference Rejection"},
    {4009, "Radar Range"},
    {4013, "Radar Information"},
    {4016, "Radar Simulator"},
    {4017, "Echo Trail Interval"},
};

constexpr tRect kDialogPlace{160, 120, 639, 479};

}  // namespace

void AddWindowsToCome() {
  for (const tRow& row : kPages) AddBlankWindow({kPageWindow, row.id}, row.title);
  for (const tRow& row : kDialogs) {
    AddWindow({kDialogWindow, row.id}, [&row](const tWindowOrder& order) -> tRef<tWindow> {
      tWindowOrder inMiddle = order;
      inMiddle.place = kDialogPlace;
      return MakeRef<tBlankPage>(inMiddle, Tr(row.title, order.language));
    });
  }
}
