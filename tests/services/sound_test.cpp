#include <gtest/gtest.h>

#include <cmath>
#include <cstdio>
#include <map>
#include <numbers>

#include "bench/sound_recorder.h"
#include "bench/task_bench.h"
#include "core/memory_stream.h"
#include "core/trace.h"
#include "services/alarms/alarm_sounds.h"
#include "services/audio/audio.h"
#include "services/audio/audio_player.h"

namespace {

const std::string kFile = testing::TempDir() + "heard.wav";

constexpr double kFullTone = 16368.0 / 32768 * std::numbers::sqrt2 / 2;

/** What sox measures of the left side, by the names that it prints. */
std::map<std::string, double> Measure() {
  std::map<std::string, double> values;
  FILE* sox = popen(("sox " + kFile + " -n remix 1 stat 2>&1").c_str(), "r");
  char line[200], name[100];
  double value = 0;
  while (sox && fgets(line, sizeof line, sox)) {
    if (std::sscanf(line, "%99[^:]: %lf", name, &value) == 2) values[name] = value;
  }
  if (sox) pclose(sox);
  return values;
}

/** Starts a sound; its handle, or -1 when it was refused. */
int Play(const tVariantList& sound, bool onlyIfIdle = false) {
  int handle = -1;
  bench::Run([&] { handle = AudioPlayer().PlaySound(sound, onlyIfIdle).value_or(-1); });
  return handle;
}

/** How long a sound takes; a minute when it does not end. */
int Length(const tVariantList& sound) {
  const int handle = Play(sound);
  int ms = 0;
  while (AudioPlayer().IsPlaying(handle) && ms < 60000) {
    bench::Wait(20);
    ms += 20;
  }
  AudioPlayer().StopSound(handle);
  return ms;
}

tToneItem Rest(std::int16_t ms) { return {0, ms}; }
const tLoopItem kLoop;

}  // namespace

TEST(Sound, HasItsPitchLengthAndLoudness) {
  const struct {
    int frequency, ms, volume;
  } cases[] = {{384, 200, 1024}, {2048, 1000, 1024}, {1024, 500, 256}, {1024, 500, 0}};
  tSoundRecorder recorder;
  AudioPlayer().SetEnvelope({.attack = 0, .decay = 0, .release = 0});
  for (const auto& c : cases) {
    AudioPlayer().SetVolume(c.volume);
    recorder.Record();
    Play({tToneItem{static_cast<std::int16_t>(c.frequency), static_cast<std::int16_t>(c.ms)}});
    bench::Wait(c.ms - 5);
    ASSERT_TRUE(recorder.Save(kFile));
    bench::Wait(100);
    auto heard = Measure();
    EXPECT_NEAR(heard["Length (seconds)"], c.ms / 1000.0, 0.01);
    EXPECT_NEAR(heard["RMS     amplitude"], kFullTone * c.volume / 1024, 0.01);
    if (c.volume == 0) continue;
    // sox goes by the steps from sample to sample, which are shorter than the wave.
    const double measured =
        8000 / std::numbers::pi * std::sin(std::numbers::pi * c.frequency / 8000);
    EXPECT_NEAR(heard["Rough   frequency"], measured, measured / 100);
  }
  AudioPlayer().SetVolume(1024);
}

TEST(Sound, OfAnAlarmHasALeastVolume) {
  tSoundRecorder recorder;
  AudioPlayer().SetEnvelope({.attack = 0, .decay = 0, .release = 0});
  AudioPlayer().SetVolume(0);
  for (const int least : {128, 0}) {
    recorder.Record();
    bench::Run([&] { AudioPlayer().PlaySound({tToneItem{1024, 500}}, false, least); });
    bench::Wait(495);
    ASSERT_TRUE(recorder.Save(kFile));
    bench::Wait(100);
    EXPECT_NEAR(Measure()["RMS     amplitude"], kFullTone * least / 1024, 0.01);
  }
  AudioPlayer().SetVolume(1024);
}

TEST(Sound, OfTheFactoryIsSteady) {
  tSoundRecorder recorder;
  AudioPlayer().SetEnvelope({.attack = 0, .decay = 0, .release = 0});
  bench::Run([] { PlayTestTone(true, 440, 1024); });
  bench::Wait(100);
  recorder.Record();
  bench::Wait(1000);
  ASSERT_TRUE(recorder.Save(kFile));
  bench::Run([] { PlayTestTone(false, 440, 1024); });
  auto heard = Measure();
  EXPECT_NEAR(heard["RMS     amplitude"], kFullTone, 0.001);
  EXPECT_NEAR(heard["Maximum delta"], 2 * 0.5 * std::sin(std::numbers::pi * 440 / 8000), 0.001);
}

TEST(Sound, DoesNotClick) {
  AudioPlayer().SetEnvelope({.attack = 20, .decay = 20, .release = 100});
  tSoundRecorder recorder;
  recorder.Record();
  Play({tToneItem{256, 230}, tToneItem{323, 130}, tToneItem{323, 130}, Rest(60), Rest(200),
        tSweepItem{323, 192, 170}});
  bench::Wait(1500);
  Play({kLoop, tToneItem{323, 70}, tRepeatItem{}});
  bench::Wait(333);  // and then another sound breaks in
  const int last = Play({tToneItem{256, 1000}});
  bench::Wait(111);
  AudioPlayer().StopSound(last);
  bench::Wait(100);
  ASSERT_TRUE(recorder.Save(kFile));
  const double steepest = 0.5 * 2 * std::numbers::pi * 323 / 8000;  // of the highest tone
  EXPECT_LT(Measure()["Maximum delta"], steepest * 1.1);
}

// Without loudspeakers, too: nobody listens here.
TEST(Sound, EndsAtTheRightTime) {
  AudioPlayer().SetEnvelope({.attack = 20, .decay = 20, .release = 0});
  const tToneItem tone{512, 100};
  const struct {
    const char* what;
    tVariantList sound;
    int ms;
  } cases[] = {
      {"two tones and the end of the last", {tone, tone}, 220},
      {"a tone too long for the unit", {tToneItem{512, 3456}}, 1280},
      {"a loop that is heard twice", {tone, kLoop, tone, tone, tRepeatItem{2}}, 520},
      {"played once", {kLoop, tone, tRepeatItem{1}, tone}, 220},
      {"played once, too", {kLoop, tone, tRepeatItem{0}, tone}, 220},
      {"for ever", {kLoop, tone, tRepeatItem{}}, 60000},
      {"for ever from the start", {tone, tRepeatItem{}}, 60000},
      {"nothing for ever", {kLoop, tRepeatItem{}}, 0},
      {"rests of no time for ever", {kLoop, Rest(0), tSweepItem{256, 512, 0}, tRepeatItem{}}, 0},
      {"nothing", {}, 0},
  };
  for (const auto& c : cases) EXPECT_EQ(Length(c.sound), c.ms) << c.what;
}

TEST(Sound, ThatGoesOnLeavesTheTraceToOthers) {
  const int handle = Play({kLoop, tToneItem{512, 100}, tRepeatItem{}});
  ClearTrace();
  bench::Wait(1000);
  for (int line = 0; line < kTraceLines; ++line) {
    EXPECT_FALSE(TraceLine(line).ends_with("(Audio)")) << TraceLine(line);
  }
  AudioPlayer().StopSound(handle);
}

TEST(Sound, TakesTheLastOnesPlace) {
  const tVariantList endless = {kLoop, tToneItem{512, 100}, tRepeatItem{}};
  const int first = Play(endless);
  EXPECT_EQ(Play(endless, true), -1) << "only in silence";
  EXPECT_TRUE(AudioPlayer().IsPlaying(first));
  const int second = Play(endless);
  AudioPlayer().StopSound(first);
  EXPECT_TRUE(AudioPlayer().IsPlaying(second));
  AudioPlayer().StopSound(second);
  EXPECT_FALSE(AudioPlayer().IsPlaying(second));

  AudioPlayer().PlayPcm({.bytes = std::vector<std::uint8_t>(8000), .bitsPerSample = 8});
  EXPECT_EQ(Play(endless), -1) << "recorded sound is played to its end";
  bench::Wait(500);
  const int third = Play(endless);
  EXPECT_NE(third, -1);
  AudioPlayer().StopSound(third);
}

TEST(Sound, IsStoredAsAList) {
  const auto bytesOf = [](const tVariantList& list) {
    tMemoryStream stream;
    WriteVariantList(stream, list);
    return std::vector(stream.Bytes().begin(), stream.Bytes().end());
  };
  EXPECT_EQ(bytesOf({tToneItem{384, 200}}),
            (std::vector<std::uint8_t>{0, 0, 0x80, 1, 0xC8, 0, 5, 0}));

  const auto all = bytesOf(
      {kLoop, tEnvelopeItem{.peak = 40000}, tSweepItem{1, 2, 3}, tToneItem{4, 5}, tRepeatItem{6}});
  tMemoryStream stored(all);
  const auto list = ReadVariantList(stored);
  ASSERT_TRUE(list);
  EXPECT_EQ(std::get<tEnvelopeItem>(list->at(1)).peak, 40000);
  EXPECT_EQ(bytesOf(*list), all);

  for (std::size_t length = 0; length < all.size(); ++length) {
    tMemoryStream cut({all.data(), length});
    EXPECT_FALSE(ReadVariantList(cut)) << length;
  }
  tMemoryStream unknown(std::vector<std::uint8_t>{6, 0, 5, 0});
  EXPECT_FALSE(ReadVariantList(unknown));
}

TEST(Sound, RecordedOneBecomesStereo) {
  EXPECT_EQ(ConvertToStereo16({.bytes = {0x80, 0xFF}, .bitsPerSample = 8, .channels = 1}),
            (std::vector<std::int16_t>{0, 0, 0x7F00, 0x7F00}));
  EXPECT_EQ(ConvertToStereo16({.bytes = {0x80, 0x00}, .bitsPerSample = 8, .channels = 2}),
            (std::vector<std::int16_t>{0, -0x8000}));
  EXPECT_EQ(ConvertToStereo16({.bytes = {1, 2}, .bitsPerSample = 16, .channels = 1}),
            (std::vector<std::int16_t>{0x201, 0x201}));
}

// Songs are long: nobody shall come to hate the alarm of the anchor.
TEST(AlarmSounds, SongsLastAsLongAsTheyShould) {
  const struct {
    tAlarmTune tune;
    std::size_t items;
    int ms;
  } cases[] = {
      {tAlarmTune::Deep, 61, 26358},       {tAlarmTune::Shallow, 180, 26624},
      {tAlarmTune::Zone, 67, 16512},       {tAlarmTune::Arrival, 114, 46080},
      {tAlarmTune::OffCourse, 390, 59520}, {tAlarmTune::Anchor, 60, 33792},
      {tAlarmTune::Timer, 81, 16384},
  };
  for (const auto& c : cases) {
    const tVariantList& song = AlarmSound(c.tune, tAlarmStyle::Songs);
    int ms = 0;
    for (const auto& item : song) {
      if (const auto* tone = std::get_if<tToneItem>(&item)) ms += tone->duration;
    }
    EXPECT_EQ(song.size(), c.items);
    EXPECT_EQ(ms, c.ms);
  }
}
