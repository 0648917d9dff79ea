// What a user would read on the screen.

#include <fstream>

#include "bench/helm/helm.h"
#include "graphics/graphics.h"
#include "graphics/screen_texts.h"

namespace {

/** Each text as one line with single blanks. */
tWords Lines() {
  tWords lines;
  if (!tGraphics::GetDisplayPower()) return lines;
  for (const std::string& text : ScreenTexts()) {
    if (const tWords words = SplitWords(text); !words.empty()) lines.push_back(Joined(words, " "));
  }
  return lines;
}

/** The words may run on from one text into the next, as those of a paragraph do. */
void Expect(const tWords& words, bool wanted) {
  const tWords lines = Lines();
  const bool seen = Joined(lines, " ").find(Joined(words, " ")) != std::string::npos;
  if (seen != wanted) throw tScriptError("the screen says: " + Joined(lines, " | "));
}

void SaveTexts(const tWords& words) {
  std::ofstream file(words[0]);
  for (const std::string& line : Lines()) file << line << '\n';
  if (!file.flush()) throw tScriptError("cannot write " + words[0]);
}

const tCommands kCommands{
    {"sees", "TEXT...", "fails unless the screen shows these words",
     [](const tWords& words) { Expect(words, true); }},
    {"lacks", "TEXT...", "fails when it shows them",
     [](const tWords& words) { Expect(words, false); }},
    {"texts", "FILE", "every text on the screen, one a line", SaveTexts},
};

}  // namespace
