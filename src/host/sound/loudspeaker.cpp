#include "host/sound/loudspeaker.h"

#include <SDL.h>
#include <dlfcn.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <utility>

#include "host/thread.h"

namespace host {

namespace {

constexpr std::chrono::seconds kOpenWhenIdle{3};
/** What the device takes at a time: a key's click must not come late. */
constexpr Uint16 kFramesTaken = 256;

void TellNobody(const char*, int, const char*, int, const char*, ...) {}

/** Where no sound card is, ALSA writes many lines for each sound. The unit has one of its own. */
void SilenceAlsa() {
  // SDL has brought the library, if it is there.
  void* const set = dlsym(RTLD_DEFAULT, "snd_lib_error_set_handler");
  if (set) reinterpret_cast<int (*)(decltype(&TellNobody))>(set)(TellNobody);
}

bool StartSdl() {
  if (SDL_WasInit(SDL_INIT_AUDIO)) return true;
  SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");  // Ctrl-C ends the program as ever
  SilenceAlsa();
  return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0;
}

}  // namespace

Loudspeaker::Loudspeaker() : thread([this] { Run(); }) {}

Loudspeaker::~Loudspeaker() {
  {
    std::lock_guard lock(mutex);
    isEnding = true;
  }
  news.notify_one();
  thread.join();
}

void Loudspeaker::Play(std::span<const std::int16_t> samples, int framesPerSecond) {
  WaveOutput::Play(samples, framesPerSecond);
  std::lock_guard lock(mutex);
  waiting.insert(waiting.end(), samples.begin(), samples.end());
  rate = framesPerSecond;
  news.notify_one();
}

void Loudspeaker::Stop() {
  WaveOutput::Stop();
  std::lock_guard lock(mutex);
  if (!waiting.empty()) FadeOut(waiting, rate);
}

int Loudspeaker::MsLeft() {
  std::lock_guard lock(mutex);
  if (isSilent) return WaveOutput::MsLeft();
  return waiting.empty()
             ? 0
             : static_cast<int>(waiting.size() / 2 * 1000 / static_cast<std::size_t>(rate));
}

unsigned Loudspeaker::Open(int framesPerSecond) {
  SDL_AudioSpec wanted{};
  wanted.freq = framesPerSecond;
  wanted.format = AUDIO_S16SYS;
  wanted.channels = 2;
  wanted.samples = kFramesTaken;
  wanted.userdata = this;
  wanted.callback = [](void* self, Uint8* bytes, int count) {
    static_cast<Loudspeaker*>(self)->Give(
        {reinterpret_cast<std::int16_t*>(bytes), static_cast<std::size_t>(count) / 2});
  };
  const SDL_AudioDeviceID device =
      StartSdl() ? SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0) : 0;
  if (device != 0) {
    SDL_PauseAudioDevice(device, 0);
  } else if (!std::exchange(isFailureTold, true)) {
    std::fprintf(stderr, "The unit cannot be heard, and tries again with each sound: %s\n",
                 SDL_GetError());
  }
  return device;
}

void Loudspeaker::Give(std::span<std::int16_t> wanted) {
  std::lock_guard lock(mutex);
  const auto taken = static_cast<std::ptrdiff_t>(std::min(wanted.size(), waiting.size()));
  const auto end = waiting.begin() + taken;
  std::fill(std::copy(waiting.begin(), end, wanted.begin()), wanted.end(), std::int16_t{0});
  waiting.erase(waiting.begin(), end);
}

void Loudspeaker::Run() {
  NameThread("Loudspeaker");
  std::unique_lock lock(mutex);
  while (true) {
    news.wait(lock, [this] { return isEnding || !waiting.empty(); });
    if (isEnding) break;
    const int openRate = rate;
    lock.unlock();
    const SDL_AudioDeviceID device = Open(openRate);
    lock.lock();
    isSilent = device == 0;
    if (isSilent) waiting.clear();
    // One that was unplugged never asks for more, and another one may be had by now.
    while (!isEnding && !isSilent && rate == openRate &&
           SDL_GetAudioDeviceStatus(device) != SDL_AUDIO_STOPPED) {
      const bool hasNews = news.wait_for(lock, kOpenWhenIdle) == std::cv_status::no_timeout;
      if (!hasNews && waiting.empty()) break;
    }
    lock.unlock();
    if (device != 0) SDL_CloseAudioDevice(device);
    lock.lock();
  }
  SDL_Quit();
}

}  // namespace host
