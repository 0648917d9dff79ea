#include "services/audio/melody.h"

#include <array>
#include <cassert>

namespace {

constexpr int kBeatMs = 128;

/** In semitones from G, on. Two notes that no tune may use are missing. */
constexpr std::array kFrequencies = {192, 0,   215, 228, 242, 256, 0,   287, 304, 323,
                                     342, 362, 384, 406, 431, 456, 483, 512, 542, 574,
                                     609, 645, 683, 724, 767, 0,   861, 912, 967, 1024};
constexpr int kSemitonesToC = 5;

class tMelodyReader {
 public:
  explicit tMelodyReader(std::string_view notes) : rest(notes) {}

  tVariantList Read() {
    tVariantList tune = {tLoopItem{}};
    int tripletLeft = 0;
    while (!rest.empty()) {
      if (Take(' ') || Take('|')) continue;
      if (Take('(') && Take('3')) tripletLeft = 3;
      tToneItem note{ReadFrequency(), 0};
      const int ms = ReadBeats() * kBeatMs;
      note.duration = static_cast<std::int16_t>(tripletLeft > 0 ? ms * 2 / 3 : ms);
      if (tripletLeft > 0) --tripletLeft;
      tune.push_back(note);
    }
    tune.push_back(tRepeatItem{tRepeatItem::kForever});
    return tune;
  }

 private:
  bool Take(char sign) {
    if (!rest.starts_with(sign)) return false;
    rest.remove_prefix(1);
    return true;
  }

  std::int16_t ReadFrequency() {
    constexpr std::string_view kScale = "C D EF G A Bc d ef g a b";
    const bool isSharp = Take('^');
    const char letter = rest.front();
    rest.remove_prefix(1);
    if (letter == 'z') return 0;
    std::size_t note = kSemitonesToC + kScale.find(letter) + (isSharp ? 1 : 0);
    if (Take(',')) note -= 12;
    if (Take('\'')) note += 12;
    const int frequency = kFrequencies.at(note);
    assert(frequency > 0);
    return static_cast<std::int16_t>(frequency);
  }

  int ReadBeats() {
    int beats = 0;
    for (; !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; rest.remove_prefix(1)) {
      beats = beats * 10 + (rest[0] - '0');
    }
    return beats > 0 ? beats : 1;
  }

  std::string_view rest;
};

}  // namespace

tVariantList Melody(std::string_view notes) { return tMelodyReader(notes).Read(); }
