#include "sonar/pages/last_ping.h"

#include <cmath>

#include "services/eventgen/event_generator.h"
#include "services/sensors/sonar_member.h"
#include "sonar/sonar_manager.h"

bool tLastPing::Fetch(tFrequency frequency, tDisplayKind kind, const tSonarRange& range) {
  {
    const auto guard = Guard();
    ping = frequency == k50kHz ? SonarMember().ping50kHz : SonarMember().ping200kHz;
  }
  const tSonarSight sonar = Sonar().Look(frequency);
  if (const std::tuple now(sonar.revision, frequency, kind, tDisplay::Mode()); now != coloursOf) {
    coloursOf = now;
    colours = tSonarColourMap(sonar.settings.chartModes.modes[kind],
                              sonar.settings.grayline[frequency].levels[kind]);
  }
  colours.Install();
  threshold = SonarGainByteFromPercent(sonar.channel.sensitivities[kind].level);
  return range.sonarOn && ping.samples.size() == kPingSamples &&
         std::round(ping.upperLimit) == std::round(range.upperLimit) &&
         std::round(ping.lowerLimit) == std::round(range.lowerLimit);
}
