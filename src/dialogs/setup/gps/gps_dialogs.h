#pragma once

/** kGpsAlarmsDialog, by itself or as a page of a container. */
void AddGpsAlarmsScreen();
/** kGpsSimulatorDialog, and kSimulatorsDialog with the pages of sonar and radar behind it. */
void AddGpsSimulatorScreens();
void AddInitializeGpsScreen();
void AddSatelliteListScreen();
/** kSimulatorSteering: the arrows are wheel and throttle while the pages stay in sight. */
void AddSteeringOverlay();
