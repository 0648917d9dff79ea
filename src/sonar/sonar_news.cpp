#include "sonar/sonar_news.h"

namespace {

struct tWantedSamples : tObject {
  explicit tWantedSamples(int count) : count(count) {}
  int count;
};

}  // namespace

bool tSonarSubscribers::Add(tSonarNews what, int key, const tMailAddress& to, int samples) {
  const auto wanted =
      MakeRef<tWantedSamples>(samples > 0 && samples < kPingSamples ? samples : kPingSamples);
  return wanted && ListOf(what).Add(key, to, wanted);
}

void tSonarSubscribers::TellPing(const tEchoes& echoes, const tSonarColumn& column, int threshold,
                                 tFrequency frequency) {
  for (const auto& subscriber : ListOf(tSonarNews::PingData)) {
    const int count = static_cast<const tWantedSamples&>(*subscriber.data).count;
    TellOne<tSonarPingDataEvent>(subscriber.address, [&](tSonarPingDataEvent& event) {
      event.is50kHz = frequency == k50kHz;
      event.ping = {.threshold = static_cast<std::uint8_t>(threshold),
                    .bottom = column.bottom * count / kPingSamples,
                    .surfaceEnd = column.surfaceEnd * count / kPingSamples,
                    .upperLimit = column.span.upper,
                    .lowerLimit = column.span.lower,
                    .samples = std::vector<std::uint8_t>(count)};
      ResampleColumn(echoes, event.ping.samples);
    });
  }
}
