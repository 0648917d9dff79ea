#pragma once

#include "userdata/window_key.h"

// Every window of the instrument by name. Page layouts are stored with these numbers, so they stay.
// A few windows that are never open together share a key. The items of menus are named in
// menu_item_names.h.

// Pages
constexpr tWindowKey kFactoryTestPage{kPageWindow, 1};
constexpr tWindowKey kSoftwareUpdatePage{kPageWindow, 2};
constexpr tWindowKey kHardwareTestPage{kPageWindow, 4};
constexpr tWindowKey kLcdPatternPage{kPageWindow, 5};
constexpr tWindowKey kGaugesPage{kPageWindow, 500};
constexpr tWindowKey kSonarChartPage{kPageWindow, 1000};
constexpr tWindowKey kSecondSonarChartPage{kPageWindow, 1001};
constexpr tWindowKey kThirdSonarChartPage{kPageWindow, 1002};
constexpr tWindowKey kSplitZoomSonarPage{kPageWindow, 1003};
constexpr tWindowKey kDualFrequencySonarPage{kPageWindow, 1004};
constexpr tWindowKey kFlasherPage{kPageWindow, 1005};
constexpr tWindowKey kDualFlasherPage{kPageWindow, 1006};
constexpr tWindowKey kTemperatureGraphPage{kPageWindow, 1007};
constexpr tWindowKey kDataPanelPage{kPageWindow, 2000};
constexpr tWindowKey kDepthPanelPage{kPageWindow, 2001};
constexpr tWindowKey kCdiPage{kPageWindow, 2002};
constexpr tWindowKey kSecondDataPanelPage{kPageWindow, 2003};
constexpr tWindowKey kTopmostPage{kPageWindow, 2074};  // drawn after the selected window
constexpr tWindowKey kPositionPage{kPageWindow, 3000};
constexpr tWindowKey kSecondPositionPage{kPageWindow, 3001};
constexpr tWindowKey kMapPage{kPageWindow, 3002};
constexpr tWindowKey kSecondMapPage{kPageWindow, 3003};
constexpr tWindowKey kSatellitesPage{kPageWindow, 3004};
constexpr tWindowKey kSteeringPage{kPageWindow, 3005};
constexpr tWindowKey kRadarPage{kPageWindow, 4000};

// The unit
constexpr tWindowKey kMenuDialog{kDialogWindow, 0};
constexpr tWindowKey kPagesSelectorDialog{kDialogWindow, 1};
constexpr tWindowKey kMessageBoxDialog{kDialogWindow, 3};
constexpr tWindowKey kScreenDialog{kDialogWindow, 5};
constexpr tWindowKey kSoundsDialog{kDialogWindow, 6};
constexpr tWindowKey kSystemInfoDialog{kDialogWindow, 7};
constexpr tWindowKey kLanguageDialog{kDialogWindow, 12};
constexpr tWindowKey kTransparencyDialog{kDialogWindow, 28};
constexpr tWindowKey kViewablePagesDialog{kDialogWindow, 54};
constexpr tWindowKey kAllAlarmsDialog{kDialogWindow, 57};
constexpr tWindowKey kSimulatorsDialog{kDialogWindow, 58};
constexpr tWindowKey kSecondUnitsDialog{kDialogWindow, 59};
constexpr tWindowKey kUnitsDialog{kDialogWindow, 66};
constexpr tWindowKey kSonarUnitsDialog{kDialogWindow, 1000};
constexpr tWindowKey kPowerSavingDialog{kDialogWindow, 2057};
constexpr tWindowKey kUnnamedDialog{kDialogWindow, 2072};

// Cards and files
constexpr tWindowKey kBrowseFilesDialog{kDialogWindow, 9};
constexpr tWindowKey kFileInfoDialog{kDialogWindow, 10};
constexpr tWindowKey kDriveInfoDialog{kDialogWindow, 10};
constexpr tWindowKey kPictureViewerDialog{kDialogWindow, 10};
constexpr tWindowKey kFormatQuestionDialog{kDialogWindow, 13};
constexpr tWindowKey kFreeStorageDialog{kDialogWindow, 19};
constexpr tWindowKey kCopyProgressDialog{kDialogWindow, 20};
constexpr tWindowKey kCopyToDialog{kDialogWindow, 21};
constexpr tWindowKey kUnknownCardDialog{kDialogWindow, 22};
constexpr tWindowKey kTransferDataDialog{kDialogWindow, 2045};
constexpr tWindowKey kTransferUserDataDialog{kDialogWindow, 60};
constexpr tWindowKey kTransferOverlayDataDialog{kDialogWindow, 61};

// The factory's tests
constexpr tWindowKey kKeyTestDialog{kDialogWindow, 14};
constexpr tWindowKey kLcdTestDialog{kDialogWindow, 15};
constexpr tWindowKey kBacklightAudioTestDialog{kDialogWindow, 16};
constexpr tWindowKey kSerialPortTestDialog{kDialogWindow, 17};
constexpr tWindowKey kCardTestDialog{kDialogWindow, 18};
constexpr tWindowKey kCanTestDialog{kDialogWindow, 31};
constexpr tWindowKey kEthernetTestDialog{kDialogWindow, 42};
constexpr tWindowKey kSonarTestDialog{kDialogWindow, 1015};

// Data boxes and gauges
constexpr tWindowKey kOverlayDataDialog{kDialogWindow, 23};
constexpr tWindowKey kDataViewerDialog{kDialogWindow, 30};
constexpr tWindowKey kDataInformationDialog{kDialogWindow, 34};
constexpr tWindowKey kGaugeSetupDialog{kDialogWindow, 35};
constexpr tWindowKey kGaugeThemesDialog{kDialogWindow, 62};
constexpr tWindowKey kGaugeTextDialog{kDialogWindow, 63};
constexpr tWindowKey kGaugeMinMaxDialog{kDialogWindow, 64};
constexpr tWindowKey kGaugeThresholdsDialog{kDialogWindow, 65};

// The network
constexpr tWindowKey kDeviceConfigDialog{kDialogWindow, 43};
constexpr tWindowKey kUnconfiguredBusDialog{kDialogWindow, 44};
constexpr tWindowKey kConfiguringDeviceDialog{kDialogWindow, 45};
constexpr tWindowKey kSetupDeviceDialog{kDialogWindow, 46};
constexpr tWindowKey kBusSetupDialog{kDialogWindow, 47};
constexpr tWindowKey kFuelManagementDialog{kDialogWindow, 48};
constexpr tWindowKey kDeviceCalibrationDialog{kDialogWindow, 49};
constexpr tWindowKey kNetworkAlarmsDialog{kDialogWindow, 50};
constexpr tWindowKey kNetworkDiagnosticsDialog{kDialogWindow, 51};
constexpr tWindowKey kEthernetDiagnosticsDialog{kDialogWindow, 63};
constexpr tWindowKey kAlarmStatusDialog{kDialogWindow, 67};

// Sonar
constexpr tWindowKey kSonarFeaturesDialog{kDialogWindow, 1001};
constexpr tWindowKey kChartDataShownDialog{kDialogWindow, 1002};
constexpr tWindowKey kSensitivityDialog{kDialogWindow, 1003};
constexpr tWindowKey kColorlineDialog{kDialogWindow, 1004};
constexpr tWindowKey kDepthRangeDialog{kDialogWindow, 1005};
constexpr tWindowKey kChartSpeedDialog{kDialogWindow, 1006};
constexpr tWindowKey kChartLimitsDialog{kDialogWindow, 1007};
constexpr tWindowKey kKeelOffsetDialog{kDialogWindow, 1008};
constexpr tWindowKey kCalibrateSpeedDialog{kDialogWindow, 1009};
constexpr tWindowKey kSonarAlarmsDialog{kDialogWindow, 1010};
constexpr tWindowKey kZoneAlarmDialog{kDialogWindow, 1012};
constexpr tWindowKey kSonarLogDialog{kDialogWindow, 1013};
constexpr tWindowKey kSonarDebugDialog{kDialogWindow, 1014};
constexpr tWindowKey kTransducerTypeDialog{kDialogWindow, 1016};
constexpr tWindowKey kSonarSimulatorDialog{kDialogWindow, 1017};
constexpr tWindowKey kPingSpeedDialog{kDialogWindow, 1018};
constexpr tWindowKey kFlasherOptionsDialog{kDialogWindow, 1020};

// Position and time
constexpr tWindowKey kGpsAlarmsDialog{kDialogWindow, 2000};
constexpr tWindowKey kCommPortsDialog{kDialogWindow, 2001};
constexpr tWindowKey kCoordinateSystemDialog{kDialogWindow, 2002};
constexpr tWindowKey kMapDatumDialog{kDialogWindow, 2005};
constexpr tWindowKey kNmeaOutputDialog{kDialogWindow, 2008};
constexpr tWindowKey kTimeSettingsDialog{kDialogWindow, 2013};
constexpr tWindowKey kGpsSimulatorDialog{kDialogWindow, 2014};
constexpr tWindowKey kUpTimerDialog{kDialogWindow, 2024};
constexpr tWindowKey kDownTimerDialog{kDialogWindow, 2025};
constexpr tWindowKey kAlarmClockDialog{kDialogWindow, 2026};
constexpr tWindowKey kTripCalculatorDialog{kDialogWindow, 2027};
constexpr tWindowKey kDgpsStatusDialog{kDialogWindow, 2028};
constexpr tWindowKey kSunMoonDialog{kDialogWindow, 2029};
constexpr tWindowKey kMapFixDialog{kDialogWindow, 2030};
constexpr tWindowKey kSatelliteListDialog{kDialogWindow, 2031};
constexpr tWindowKey kInitializeGpsDialog{kDialogWindow, 2032};
constexpr tWindowKey kLoranTdDialog{kDialogWindow, 2034};
constexpr tWindowKey kDaylightSavingDialog{kDialogWindow, 2061};
constexpr tWindowKey kSecondCoordinateSystemDialog{kDialogWindow, 2064};
constexpr tWindowKey kSatellitesDialog{kDialogWindow, 2071};

// Waypoints, routes and trails
constexpr tWindowKey kNewWaypointDialog{kDialogWindow, 2003};
constexpr tWindowKey kEditRouteDialog{kDialogWindow, 2006};
constexpr tWindowKey kEditWaypointDialog{kDialogWindow, 2007};
constexpr tWindowKey kAverageWaypointDialog{kDialogWindow, 2007};
constexpr tWindowKey kRouteWaypointsDialog{kDialogWindow, 2009};
constexpr tWindowKey kRoutesDialog{kDialogWindow, 2010};
constexpr tWindowKey kSymbolPickerDialog{kDialogWindow, 2016};
constexpr tWindowKey kDeleteIconsDialog{kDialogWindow, 2018};
constexpr tWindowKey kTrailsDialog{kDialogWindow, 2019};
constexpr tWindowKey kProjectWaypointDialog{kDialogWindow, 2021};
constexpr tWindowKey kEditTrailDialog{kDialogWindow, 2022};
constexpr tWindowKey kTrailOptionsDialog{kDialogWindow, 2023};
constexpr tWindowKey kWaypointInfoDialog{kDialogWindow, 2040};
constexpr tWindowKey kWaypointAddedNote{kDialogWindow, 2075};

// The map, and what is found on it
constexpr tWindowKey kMapOrientationDialog{kDialogWindow, 2017};
constexpr tWindowKey kMapCategoriesDialog{kDialogWindow, 2035};
constexpr tWindowKey kFindCategoryDialog{kDialogWindow, 2036};
constexpr tWindowKey kFindByDialog{kDialogWindow, 2037};
constexpr tWindowKey kFindByNearestDialog{kDialogWindow, 2038};
constexpr tWindowKey kFindByNameDialog{kDialogWindow, 2039};
constexpr tWindowKey kFindStreetsDialog{kDialogWindow, 2041};
constexpr tWindowKey kIntersectionsDialog{kDialogWindow, 2042};
constexpr tWindowKey kMapDataDialog{kDialogWindow, 2044};
constexpr tWindowKey kStreetsFoundDialog{kDialogWindow, 2046};
constexpr tWindowKey kPortInfoDialog{kDialogWindow, 2047};
constexpr tWindowKey kFindAddressDialog{kDialogWindow, 2048};
constexpr tWindowKey kAddressListDialog{kDialogWindow, 2049};
constexpr tWindowKey kFindExitDialog{kDialogWindow, 2052};
constexpr tWindowKey kExitInfoDialog{kDialogWindow, 2053};
constexpr tWindowKey kExitServiceDialog{kDialogWindow, 2054};
constexpr tWindowKey kTideStationDialog{kDialogWindow, 2059};
constexpr tWindowKey kCurrentStationDialog{kDialogWindow, 2060};
constexpr tWindowKey kObjectInfoDialog{kDialogWindow, 2063};

// Radar
constexpr tWindowKey kRadarTargetDialog{kDialogWindow, 4000};
constexpr tWindowKey kRadarSetupDialog{kDialogWindow, 4001};
constexpr tWindowKey kRadarLogDialog{kDialogWindow, 4002};
constexpr tWindowKey kRadarAlarmsDialog{kDialogWindow, 4003};
constexpr tWindowKey kSeaClutterDialog{kDialogWindow, 4004};
constexpr tWindowKey kRainClutterDialog{kDialogWindow, 4005};
constexpr tWindowKey kRadarGainDialog{kDialogWindow, 4006};
constexpr tWindowKey kRadarFeaturesDialog{kDialogWindow, 4007};
constexpr tWindowKey kInterferenceRejectionDialog{kDialogWindow, 4008};
constexpr tWindowKey kRadarRangeDialog{kDialogWindow, 4009};
constexpr tWindowKey kRadarTuneDialog{kDialogWindow, 4010};
constexpr tWindowKey kTransmitOffZoneDialog{kDialogWindow, 4011};
constexpr tWindowKey kMainBangDialog{kDialogWindow, 4012};
constexpr tWindowKey kRadarInfoDialog{kDialogWindow, 4013};
constexpr tWindowKey kAntennaParkDialog{kDialogWindow, 4014};
constexpr tWindowKey kTriggerDelayDialog{kDialogWindow, 4015};
constexpr tWindowKey kRadarSimulatorDialog{kDialogWindow, 4016};
constexpr tWindowKey kEchoTrailDialog{kDialogWindow, 4017};
constexpr tWindowKey kEblVrmSelectorDialog{kDialogWindow, 4018};
constexpr tWindowKey kRadarPowerDialog{kDialogWindow, 4019};

// Of the data boxes: no item, though it has the key of one
constexpr tWindowKey kBoxChoiceDialog{kMenuItemWindow, 33};

// Over the pages
constexpr tWindowKey kAlarmPopup{kAlarmWindow, 0};
constexpr tWindowKey kSimulatorSteering{kSteeringWindow, 0};
