#pragma once

// What the key PAGES offers, by name. Page layouts are stored with these numbers, so they stay. The
// windows on the pages are named in window_names.h.

/** A tab. */
enum tPageMode : int {
  kMenusMode = 0,  // none: its groups are the menus
  kSystemMode = 1,
  kSonarMode = 2,
  kMapMode = 3,
  kSteeringMode = 4,
  kRadarMode = 5,
  kFactoryTestMode = 6,
  kSoftwareUpdateMode = 7,
};

/** A group of pages that show together. The hundreds are its mode, the rest is its number there. */
enum class tPages : int {
  Satellites = 100,
  Gauges = 101,
  HardwareTest = 102,
  ScreenTest = 103,
  Position = 104,

  SonarChart = 200,
  ZoomedSonarChart = 201,
  TwoFrequencies = 202,
  Flasher = 203,
  TemperatureGraph = 204,
  SonarService = 205,
  SonarFlasherAndMap = 206,
  SonarAndGauges = 207,
  TwoFlashers = 208,
  SonarAndData = 209,

  FullMap = 300,
  MapAndData = 301,
  TwoMaps = 302,
  MapSonarAndSteering = 303,
  MapAndSonar = 304,
  MapAndGauges = 308,

  Steering = 400,
  SteeringAndSonar = 401,

  Radar = 500,
  RadarAndMap = 501,
  RadarAndSonar = 502,
  RadarAndGauges = 503,
  RadarMapAndSonar = 504,
  AllFour = 505,

  FactoryTest = 600,
  SoftwareUpdate = 700,
};

constexpr int ModeOf(tPages pages) { return static_cast<int>(pages) / 100; }
constexpr int GroupOf(tPages pages) { return static_cast<int>(pages) % 100; }
constexpr tPages PagesOf(int mode, int group) { return tPages{mode * 100 + group}; }
