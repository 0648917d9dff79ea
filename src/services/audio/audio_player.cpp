#include "services/audio/audio_player.h"

#include <algorithm>
#include <mutex>
#include <utility>

#include "host/wave_output.h"
#include "kernel/component_server.h"
#include "kernel/mailbox.h"

namespace {

/** Made ahead, so that a busy unit leaves no gaps, and yet soon heard after a change of volume. */
constexpr int kAheadMs = 600;
constexpr int kFeedEveryMs = 100;

using tNewSoundMessage = tMessageOf<tComponent::Audio, 1>;

}  // namespace

bool tAudioPlayer::IsBusy() const { return sound || host::TheWaveOutput().MsLeft() > 0; }

void tAudioPlayer::Silence() {
  host::TheWaveOutput().Stop();
  synth.Forget();
  sound.reset();
  isPcm = false;
}

std::optional<int> tAudioPlayer::PlaySound(tVariantList list, bool onlyIfIdle, int least) {
  int handle;
  {
    std::lock_guard guard(mutex);
    if (IsBusy() && (onlyIfIdle || isPcm)) return std::nullopt;
    Silence();
    leastVolume = least;
    synth.SetVolume(std::max(volume, leastVolume));
    sound.emplace(std::move(list));
    handle = ++newest;
  }
  Post<tNewSoundMessage>(address);
  return handle;
}

void tAudioPlayer::StopSound(int handle) {
  std::lock_guard guard(mutex);
  if (IsPlaying(handle)) Silence();
}

bool tAudioPlayer::IsPlaying(int handle) {
  std::lock_guard guard(mutex);
  return handle == newest && !isPcm && IsBusy();
}

void tAudioPlayer::PlayPcm(const tPcmBlock& block, bool onlyIfIdle) {
  const std::vector<std::int16_t> stereo = ConvertToStereo16(block);
  std::lock_guard guard(mutex);
  if (stereo.empty() || block.framesPerSecond <= 0 || (onlyIfIdle && IsBusy())) return;
  Silence();
  host::TheWaveOutput().Play(stereo, block.framesPerSecond);
  isPcm = true;
}

void tAudioPlayer::SetVolume(int to) {
  std::lock_guard guard(mutex);
  volume = to;
  synth.SetVolume(std::max(volume, leastVolume));
}

void tAudioPlayer::SetEnvelope(const tEnvelopeItem& envelope) {
  std::lock_guard guard(mutex);
  synth.SetEnvelope(envelope);
}

/** True while there is more to come. */
bool tAudioPlayer::Feed() {
  std::lock_guard guard(mutex);
  host::WaveOutput& output = host::TheWaveOutput();
  while (sound && output.MsLeft() < kAheadMs) {
    if (sound->Next(synth, samples)) {
      output.Play(samples, tToneSynth::kFramesPerSecond);
    } else {
      sound.reset();
    }
  }
  return sound.has_value();
}

void tAudioPlayer::Run() {
  tMailbox mailbox;
  address = mailbox.Address();
  tComponentServer::Register(tComponent::Audio, {address, {1, 0, 0}});
  while (true) {
    mailbox.PauseForMail(Feed() ? kFeedEveryMs : kWaitForever);
    while (mailbox.GetMail()) {
    }
  }
}

tAudioPlayer& AudioPlayer() {
  static auto& player = *new tAudioPlayer;
  return player;
}
