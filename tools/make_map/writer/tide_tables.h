#pragma once

#include <vector>

#include "make_map/writer/bytes.h"

/** The tide and current stations of a map. Term i of any list belongs to the unit's constituent i. */
namespace mapmaker {

constexpr int kTideConstituents = 124;
constexpr int kCurrentConstituents = 37;
constexpr int kUnknownDirection = 361;

struct tTerm {
  double size = 0;  // an amplitude in feet or knots, or a year's node factor
  double radians = 0;
};

struct tTideStation {
  bool isReference = true;
  int highMinutes = 0, lowMinutes = 0;
  double highFactor = 1, highAddendMetres = 0;
  double lowFactor = 1, lowAddendMetres = 0;
  int constants = 0;
};

struct tTideConstants {
  double datumFeet = 0;
  std::vector<tTerm> terms{};
};

struct tCurrentStation {
  bool isReference = true;
  int floodBeginsMinutes = 0, floodMinutes = 0, ebbBeginsMinutes = 0, ebbMinutes = 0;
  double floodRatio = 1, ebbRatio = 1;
  int floodDegrees = kUnknownDirection, ebbDegrees = kUnknownDirection;
  int constants = 0;
};

enum class tCurrentKind { AlongAxis = 0, NorthAndEast = 1, AlongAndAcross = 2 };

struct tCurrentConstants {
  bool isHydraulic = false;
  tCurrentKind kind = tCurrentKind::AlongAxis;
  int floodDegrees = kUnknownDirection, ebbDegrees = kUnknownDirection;
  double meanKnots = 0, secondMeanKnots = 0;
  std::vector<tTerm> terms{}, secondTerms{};
};

struct tTideTables {
  std::vector<tTideStation> tideStations{};
  std::vector<tTideConstants> tideConstants{};
  std::vector<tCurrentStation> currentStations{};
  std::vector<tCurrentConstants> currentConstants{};
  int firstYear = 2000;
  std::vector<std::vector<tTerm>> years{};

  bool IsEmpty() const { return tideStations.empty() && currentStations.empty(); }
};

tBytes TideSection(const tTideTables& tables);

}  // namespace mapmaker
