#pragma once

#include "core/text/string.h"

/** Where the recordings of one instrument lie on a card, and what they are called:
 *  "A:\Sonar\Chart 6_15_08 [0].slg". */
struct tLogKind {
  const char* folder;
  const char* stem;       // of the names that the unit proposes
  const char* extension;  // with its dot
};
constexpr tLogKind kSonarLog{"Sonar", "Chart ", ".slg"};
constexpr tLogKind kRadarLog{"Radar", "RadarLog ", ".rlg"};

struct tLogPath {
  int drive = 0;      // 0 is A, also for a path that names none
  tString directory;  // with its last backslash
  tString base;
  tString extension;

  tString Joined() const;
};
tLogPath SplitLogPath(const tString& path);

/** In the kind's folder, whatever the user has typed: what a card does not take in a name becomes
 *  '_'. */
tString LogPathOf(const tLogKind& kind, int drive, const tString& base);

/** With the date and the first number that no file has. Without a card that has room, the base is
 *  empty. */
tString MakeDefaultLogName(const tLogKind& kind, int drive);

/** Where a log goes on that has become too long: the same name with a number of its own. */
tString NextLogName(const tString& path);
