#include "host/sound/loudspeaker.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>
#include <filesystem>
#include <fstream>

#include "host/clock.h"

namespace {

constexpr int kRate = 8000;

/** Counts up, so that a sample that is missing or late is seen. */
std::vector<std::int16_t> Counting(int frames) {
  std::vector<std::int16_t> samples;
  for (int i = 1; i <= frames; ++i) samples.insert(samples.end(), 2, static_cast<std::int16_t>(i));
  return samples;
}

std::int64_t Now() { return host::TheClock().Milliseconds(); }

void AwaitSilence(host::Loudspeaker& speaker) {
  while (speaker.MsLeft() > 0) host::TheClock().SleepUntil(Now() + 1);
}

}  // namespace

TEST(Loudspeaker, PlaysPiecesWithoutAGap) {
  const std::string path = testing::TempDir() + "loudspeaker.raw";
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", path.c_str(), 1);
  const std::vector<std::int16_t> all = Counting(kRate / 2);
  {
    host::Loudspeaker speaker;
    const std::int64_t start = Now();
    for (std::size_t at = 0; at < all.size(); at += 1600) {
      speaker.Play(std::span(all).subspan(at, 1600), kRate);
    }
    AwaitSilence(speaker);
    EXPECT_GE(Now() - start, 400);
    speaker.Play(all, kRate);
    speaker.Stop();
    EXPECT_LE(speaker.MsLeft(), 5);
    AwaitSilence(speaker);
  }
  std::ifstream file(path, std::ios::binary);
  std::vector<std::int16_t> heard(1000000);
  file.read(reinterpret_cast<char*>(heard.data()), 2000000);
  heard.resize(static_cast<std::size_t>(file.gcount()) / 2);
  EXPECT_NE(std::ranges::search(heard, all).begin(), heard.end());
}

TEST(Loudspeaker, IsHeardAsSoonAsTheDeviceCanBeHad) {
  const std::filesystem::path folder = testing::TempDir() + "loudspeaker_later";
  std::filesystem::remove_all(folder);
  setenv("SDL_AUDIODRIVER", "disk", 1);
  setenv("SDL_DISKAUDIOFILE", "/dev/full", 1);
  {
    host::Loudspeaker speaker;
    const auto play = [&] {
      speaker.Play(Counting(kRate / 5), kRate);
      AwaitSilence(speaker);
    };
    play();  // the device is lost meanwhile
    setenv("SDL_DISKAUDIOFILE", (folder / "heard.raw").c_str(), 1);
    play();
    std::filesystem::create_directory(folder);
    play();
  }
  EXPECT_GT(std::filesystem::file_size(folder / "heard.raw"), 0);
}

TEST(Loudspeaker, KeepsTimeOnAPcWithoutSound) {
  setenv("SDL_AUDIODRIVER", "none", 1);
  host::Loudspeaker speaker;
  const std::int64_t start = Now();
  speaker.Play(Counting(kRate / 5), kRate);
  AwaitSilence(speaker);
  EXPECT_GE(Now() - start, 190);
}
