#pragma once

#include <optional>

#include "sonar/engine/bottom_candidates.h"
#include "sonar/engine/echoes.h"
#include "sonar/frequency.h"

/** Feet below the transducer. */
struct tBottom {
  bool isFound = false;
  float depth = 0;       // the last that was found, when this ping has none
  float top = 0;         // where its echo begins: weed and mud lie above the depth
  float surfaceEnd = 0;  // of the clutter under the surface
};

/** Finds the bottom in the pings of one channel, and follows it. It takes some pings to believe in
 *  a bottom, and some to give it up; the depth is the mean of the last eight. */
class tBottomTracker {
 public:
  explicit tBottomTracker(tFrequency frequency) : frequency(frequency) {}

  /** The bottom's echo begins where the samples rise above the gain byte. A transducer's pings are
   *  noisy, so that four are taken together; played ones count each for itself. */
  tBottom DetectBottom(const tEchoes& samples, const tDepthSpan& span, int gainByte, bool isPlayed);

  /** Down to where the next ping should listen. A search tries shallow water first. */
  float ExpectedDepth() const;
  /** How strong the bottom has been of late; nothing during a search. */
  std::optional<int> BottomEcho() const;

  // ---- for the service department
  /** In place of the samples: the scores of the last ping, with a mark at the depth. */
  void ShowScores(tEchoes& samples, const tDepthSpan& span) const;
  int Candidates() const { return candidates.Count(); }
  int Confidence() const { return confidence; }
  float LastDepth() const { return lastDepth; }

 private:
  using tRow = std::array<std::uint8_t, tScoredPing::kSamples>;

  void TakePing(const tEchoes& samples, const tDepthSpan& span);
  void FindEdges(bool isPlayed);
  void FavourKnownBottom();
  void Score(int first);
  float SurfaceEnd(float shallowest) const;
  float BottomTop(float depth, int gainByte);
  tBottomCandidates::tLimits Limits(float range) const;

  const tFrequency frequency;
  tScoredPing ping;
  std::array<tRow, 3> earlier{};  // the newest first
  tBottomCandidates candidates;
  bool isSearching = true;
  int searchCountdown = 0;  // pings
  int confidence = 0;
  int bottomEcho = 0;
  float lastDepth = 60;
  std::array<int, 5> tops{};  // tenths of a foot, the newest first
};
