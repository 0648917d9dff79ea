#include "services/audio/audio.h"

#include "kernel/start.h"
#include "services/audio/audio_player.h"
#include "services/demo/demo_mode.h"
#include "services/eventgen/event_generator.h"
#include "userdata/settings/sounds.h"

namespace {

const tVariantList kKeyClick = {tToneItem{0, 10}, tToneItem{2048, 50}};
const tVariantList kBeep = {tToneItem{384, 200}};
const tVariantList kSilence = {tToneItem{0, 1}};

constexpr tEnvelopeItem kSoft{.attack = 20, .decay = 20, .release = 100};
/** The factory listens to steady tones. */
constexpr tEnvelopeItem kHard{.attack = 0, .decay = 0, .release = 0};

constexpr int kShopVolume = 128;

}  // namespace

void StartAudio() {
  AudioPlayer().SetEnvelope(TestMode() == tTestMode::Test ? kHard : kSoft);
  WhenSaved<tAudioSettings>(
      [](const tAudioSettings& settings) { AudioPlayer().SetVolume(settings.volume); });
  EventGenerator().startUp.Add({tStartUpStep::Settings, {tComponent::DataStorage}, {}, [] {
                                  AudioPlayer().SetVolume(kAudioSettings.Load().volume);
                                  kOtherAudioSettings.Load();
                                }});
  DemoMode().Add({.begin = [] { kAudioSettings.Save({.volume = kShopVolume}); },
                  .end = [] { kAudioSettings.Save({}); }});
}

void AudioMain() { AudioPlayer().Run(); }

void PlayKeyClick() {
  AudioPlayer().PlaySound(kAudioSettings.Load().keySounds ? kKeyClick : kSilence);
}

void PlayBeep() { AudioPlayer().PlaySound(kAudioSettings.Load().alarmSounds ? kBeep : kSilence); }

void PlayTestTone(bool on, int frequency, int volume) {
  tAudioSettings settings = kAudioSettings.Load();
  settings.volume = volume;
  kAudioSettings.Save(settings);
  const tToneItem tone{static_cast<std::int16_t>(frequency), 20};
  AudioPlayer().PlaySound(on ? tVariantList{tLoopItem{}, tone, tRepeatItem{}} : kSilence);
}
