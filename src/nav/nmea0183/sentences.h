#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "nav/nmea0183/fields.h"

/** The sentences that the unit reads, field by field: ReadSentence<tRmc>(text). */

/** The least that a receiver says. */
struct tRmc {
  std::string time;  // of the day, as it is written: "hhmmss.ss"
  /** In 2000 when no date is said; nothing without a time of day. */
  std::optional<tDateTime> utc;
  bool valid = false;
  std::optional<tLatLon> position;
  std::optional<double> speedKnots;
  double course = 0;
  std::string mode;  // of newer ones; "S": simulated

  void Fields(auto& sentence) {
    sentence.Text(time).Is('A', valid).Position(position).Number(speedKnots).Degrees(course);
    tDateTime said;
    sentence.Date(said).Skip(2).Text(mode);
    if (tNmeaFields::TimeIn(time, said)) utc = said;
  }
};

struct tGga {
  std::string time;  // as in an RMC
  std::optional<tLatLon> position;
  enum { kDifferential = 2, kSimulated = 8 };
  int quality = 0;
  int satellites = 0;  // that have found the position
  float hdop = 0;
  std::optional<double> altitude;  // metres above mean sea level
  int correctionAge = 0;           // seconds
  int referenceStation = 0;

  void Fields(auto& sentence) {
    sentence.Text(time).Position(position).Number(quality).Number(satellites).Number(hdop);
    sentence.Number(altitude).Skip(3);
    sentence.Number(correctionAge).Number(referenceStation);
  }
};

struct tGsa {
  enum { kNoFix = 1, kWithAltitude = 3 };
  int fixType = 0;
  std::array<std::int16_t, 12> used{};
  float pdop = 0;
  float hdop = 0;
  float vdop = 0;
  /** Newer receivers say whose satellites these are: 1 GPS, 2 GLONASS, 3 Galileo, 4 BeiDou. */
  int system = 0;

  void Fields(auto& sentence) {
    sentence.Skip().Number(fixType);
    for (auto& prn : used) sentence.Number(prn);
    sentence.Number(pdop).Number(hdop).Number(vdop).Number(system);
  }
};

/** A satellite as sentences give it. */
struct tSatelliteInView {
  std::int16_t prn = 0;
  double elevation = 0;
  double azimuth = 0;
  std::int16_t signal = 0;

  void Fields(auto& sentence) {
    sentence.Number(prn).Degrees(elevation).Degrees(azimuth).Number(signal);
  }
};

/** One of the messages of a set; each has four satellites, the last one perhaps fewer. */
struct tGsv {
  int total = 0;
  int number = 0;  // from 1
  int inView = 0;
  std::vector<tSatelliteInView> satellites;
  int band = 0;  // a receiver with several frequencies sends a set for each

  void Fields(auto& sentence) {
    sentence.Number(total).Number(number).Number(inView);
    while (satellites.size() < 4 && sentence.Left() >= 4) {
      tSatelliteInView satellite;
      satellite.Fields(sentence);
      if (satellite.prn > 0) satellites.push_back(satellite);
    }
    if (sentence.Left() == 1) sentence.Number(band);
  }
};

/** "$PVMXE" of the unit's own receiver modules. */
struct tMxe {
  std::optional<double> positionError;  // metres
  tSatelliteInView extraSatellite;
  std::string text;

  void Fields(auto& sentence) {
    sentence.Number(positionError);
    extraSatellite.Fields(sentence);
    sentence.Text(text);
  }
};

/** A compass. Angles in degrees. */
struct tHdg {
  std::optional<double> sensor;
  double deviation = 0;
  bool isWest = false;

  void Fields(auto& sentence) {
    std::string direction;
    sentence.Number(sensor).Number(deviation).Text(direction);
    isWest = direction.starts_with('W') || direction.starts_with('w');
    if (!isWest && !direction.starts_with('E') && !direction.starts_with('e')) deviation = 0;
  }
  /** Radians in [0, 2 pi), corrected by the deviation; nothing when the compass says nothing. */
  std::optional<double> Heading() const;
};

struct tWpl {
  std::optional<tLatLon> position;
  std::string name;

  void Fields(auto& sentence) { sentence.Position(position).Text(name); }
};

/** A digital call that a radio has heard. */
struct tDsc {
  std::string format;
  std::string mmsi;  // of whoever sends it
  std::string category;
  std::string nature;
  std::string position;  // "QAAaaOOOoo"
  std::string time;      // "hhmm"
  // Of a vessel in distress that a coast station speaks of.
  std::string vessel, vesselNature;
  bool isExpanded = false;

  void Fields(auto& sentence) {
    sentence.Text(format).Text(mmsi).Text(category).Text(nature).Skip();
    sentence.Text(position).Text(time).Text(vessel).Text(vesselNature).Skip();
    sentence.Is('E', isExpanded);
  }
};

/** What follows such a call: more about it, in pairs. */
struct tDse {
  struct tItem {
    int code = -1;
    std::string data;
  };
  int total = 0;
  int number = 0;
  std::string mmsi;
  std::vector<tItem> items;

  void Fields(auto& sentence) {
    sentence.Number(total).Number(number).Skip().Text(mmsi);
    while (items.size() < 10 && sentence.Left() >= 2) {
      tItem item;
      sentence.Number(item.code).Text(item.data);
      items.push_back(item);
    }
  }
};
