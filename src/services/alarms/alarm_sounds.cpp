#include "services/alarms/alarm_sounds.h"

#include <array>

#include "services/alarms/alarm_songs.h"
#include "services/audio/melody.h"

namespace {

const tLoopItem kLoop;
const tRepeatItem kForever;
using Tone = tToneItem;
using Sweep = tSweepItem;

tToneItem Rest(std::int16_t ms) { return {0, ms}; }

using tPitches = std::array<std::int16_t, 5>;

/** Drops from its first pitch to each of the others, and the last of them. */
tVariantList Chirp(const tPitches& p) {
  constexpr std::int16_t kMs = 100;
  return {Tone{p[0], kMs}, Tone{p[1], kMs}, Tone{p[0], kMs}, Tone{p[2], kMs},
          Tone{p[0], kMs}, Tone{p[3], kMs}, Tone{p[4], kMs}};
}
tVariantList GlidingChirp(const tPitches& p) {
  constexpr std::int16_t kMs = 100;
  return {Sweep{p[0], p[1], kMs}, Sweep{p[1], p[0], kMs}, Sweep{p[0], p[2], kMs},
          Sweep{p[2], p[0], kMs}, Sweep{p[0], p[3], kMs}, Sweep{p[3], p[4], kMs}};
}

constexpr tPitches kHigh = {2048, 1933, 1825, 1722, 1534};
constexpr tPitches kMiddle = {1024, 967, 912, 861, 767};
constexpr tPitches kLow = {512, 483, 456, 431, 384};
constexpr tPitches kLowest = {256, 242, 228, 215, 192};

/** Beeps, sound effects and songs; an empty one is as the beeps. */
using tStyles = std::array<tVariantList, 3>;

tStyles SoundsOf(tAlarmTune tune) {
  using enum tAlarmTune;
  switch (tune) {
    case Deep:
      return {{{kLoop, Tone{683, 256}, Tone{256, 256}, kForever},
               {kLoop, Sweep{683, 256, 1024}, kForever},
               Melody(alarm_songs::kDeep)}};
    case Shallow:
      return {
          {{kLoop, Tone{256, 128}, Tone{323, 128}, Tone{384, 128}, Tone{512, 128}, Tone{645, 128},
            Tone{767, 128}, Tone{1024, 128}, Tone{1290, 128}, Tone{1534, 128}, kForever},
           {kLoop, Sweep{256, 1534, 512}, kForever},
           Melody(alarm_songs::kShallow)}};
    case Zone:
      return {{{kLoop, Tone{256, 64}, Tone{192, 64}, Tone{323, 64}, Tone{256, 64}, Tone{384, 64},
                Tone{323, 64}, Tone{256, 64}, Tone{323, 64}, Tone{645, 64}, Tone{767, 64},
                Tone{645, 64}, Tone{574, 64}, Tone{512, 64}, Tone{384, 64}, Tone{323, 64},
                Tone{287, 64}, kForever},
               {kLoop, Sweep{512, 645, 256}, Sweep{512, 767, 256}, kForever},
               Melody(alarm_songs::kZone)}};
    case HighChirp:
      return {{Chirp(kHigh), GlidingChirp(kHigh)}};
    case MiddleChirp:
      return {{Chirp(kMiddle), GlidingChirp(kMiddle)}};
    case LowChirp:
      return {{Chirp(kLow), GlidingChirp(kLow)}};
    case LowestChirp:
      return {{Chirp(kLowest), GlidingChirp(kLowest)}};
    case LogEnds:
      return {{{kLoop, Tone{1024, 150}, Tone{967, 150}, kForever},
               {kLoop, Sweep{1024, 967, 300}, kForever}}};
    case Lost:
      return {{{Tone{2048, 100}, Tone{1024, 100}}, {Sweep{2048, 1024, 100}}}};
    case Acquired:
      return {{{Tone{1024, 100}, Tone{2048, 100}}, {Sweep{1024, 2048, 100}}}};
    case Arrival:
      return {{{kLoop, Tone{683, 100}, Tone{574, 100}, Tone{645, 100}, Tone{512, 100}, kForever},
               {kLoop, Sweep{256, 1024, 100}, Sweep{512, 2048, 100}, kForever},
               Melody(alarm_songs::kArrival)}};
    case OffCourse:
      return {
          {{kLoop, Tone{512, 50}, Tone{574, 50}, Tone{645, 50}, Tone{683, 50}, Rest(200), kForever},
           {kLoop, Sweep{512, 683, 200}, Rest(200), kForever},
           Melody(alarm_songs::kOffCourse)}};
    case Anchor:
      return {{{kLoop, Tone{574, 100}, Tone{645, 100}, Tone{683, 100}, Rest(100), Tone{683, 100},
                Rest(200), kForever},
               {kLoop, Sweep{574, 683, 300}, Rest(100), Tone{683, 100}, Rest(200), kForever},
               Melody(alarm_songs::kAnchor)}};
    case Notice:
      return {{{Tone{1024, 128}, Tone{1024, 128}}}};
    case Timer:
      return {{{kLoop, Tone{1534, 128}, Tone{1534, 128}, Tone{1534, 128}, Rest(512), kForever},
               {kLoop, Sweep{767, 1534, 128}, Sweep{767, 1534, 128}, Sweep{767, 1534, 128},
                Rest(512), kForever},
               Melody(alarm_songs::kTimer)}};
    case CardIn:
      return {{{Sweep{512, 1534, 128}, Rest(128), Tone{2048, 128}}}};
    case CardOut:
      return {{{Sweep{2048, 1534, 128}, Rest(128), Tone{512, 128}}}};
    case None:
      break;
  }
  return {};
}

}  // namespace

tVariantList AlarmSound(tAlarmTune tune, tAlarmStyle style) {
  const tStyles styles = SoundsOf(tune);
  const tVariantList& wanted = styles[static_cast<std::size_t>(style)];
  return wanted.empty() ? styles[0] : wanted;
}
