#pragma once

#include <cstdint>
#include <span>
#include <vector>

/** Seconds since 2000-01-01 00:00. Wide, since a search from the clock's last days goes beyond them. */
using tTideTime = std::int64_t;

/** What a station has of one constituent, in the order of tides/constituent_speeds.h. */
struct tConstituent {
  float amplitude = 0;
  float phaseRadians = 0;
};

/** Where the constituents stand at the beginning of a year, and how strong they are in it. */
struct tTideYear {
  struct tSlot {
    float nodeFactor = 0;
    float argumentRadians = 0;
  };
  int year = 2000;
  std::vector<tSlot> slots;
};

/** A station's cosine terms for one year. Minutes count from the beginning of that year in universal
 *  time; they are negative before it and go on beyond its end. Constituents that the year table or
 *  the table of speeds lacks are left out. */
class tHarmonicSum {
 public:
  tHarmonicSum(const tTideYear& year, std::span<const tConstituent> constituents);

  /** Without a term the sum is 0 for ever. */
  bool IsFlat() const { return terms.empty(); }

  int MinuteOfYear(tTideTime time) const;
  /** The time of a minute, with the odd seconds of `near`. */
  tTideTime TimeOf(int minute, tTideTime near) const {
    return near + tTideTime{minute - MinuteOfYear(near)} * 60;
  }

  double At(int minute) const;
  /** For each of `count` minutes; far quicker than as many calls of At. */
  std::vector<double> Series(int firstMinute, int count) const;

 private:
  struct tTerm {
    double amplitude;
    double phase;
    double radiansPerMinute;
  };
  tTideTime yearBegins;
  std::vector<tTerm> terms;
};
