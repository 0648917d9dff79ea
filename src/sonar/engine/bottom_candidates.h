#pragma once

#include <array>
#include <cstdint>
#include <span>
#include <vector>

/** One ping as the search for the bottom sees it. */
struct tScoredPing {
  static constexpr int kSamples = 2000;  // from the surface down

  std::array<std::uint8_t, kSamples> echoes{};
  /** How much each sample looks like the upper edge of a bottom: steep and strong. */
  std::array<int, kSamples> scores{};
  float feetPerSample = 0;
  int peak = 0;   // the sample with the best score
  int crest = 0;  // the strongest of that edge: under the weed that it may begin with

  int PeakEcho() const { return echoes[crest]; }
  float PeakDepth() const { return static_cast<float>(crest) * feetPerSample; }
};

/** The depths at which the bottom may lie. Each gains confidence with every ping that bears it out,
 *  and loses it faster with those that don't. */
class tBottomCandidates {
 public:
  static constexpr int kFullConfidence = 42;

  /** Feet. */
  struct tLimits {
    float surface;       // above it there is only the transducer's own ringing
    float newCandidate;  // none begins above
    float shallowest;    // what lies outside these two is not believed
    float deepest;
  };
  struct tBest {
    float depth = 0;  // feet: the mean of its last pings
    int confidence = 0;
  };

  /** The most confident one after this ping; all 0 when there is none. */
  tBest Update(const tScoredPing& ping, const tLimits& limits, bool isSearching);
  int Count() const { return static_cast<int>(candidates.size()); }

 private:
  struct tSighting {
    int tenths;  // of a foot
    int echo;
  };
  struct tCandidate {
    int confidence;
    int tenths;
    std::vector<tSighting> sightings = {};  // the newest last

    bool IsNear(int otherTenths) const;
    void Record(const tSighting& sighting, int contrast);
  };

  /** What the ping is worth to the candidates at its peak. Others lose by it. */
  int Judge(const tScoredPing& ping, const tLimits& limits, int water, bool isSearching);
  void Follow(const tScoredPing& ping, const tLimits& limits, int water);
  tBest ChooseBest();

  std::vector<tCandidate> candidates;
};
