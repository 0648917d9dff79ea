#include "core/text/translate.h"

#include "core/text/built_in_texts.h"
#include "core/text/translator.h"

namespace {

/** As a language file has it, which may tell namesakes apart by the whole key, too. */
tString Replaced(std::string_view english, const tString& plain) {
  if (Translator().HasTexts() && english.find("##") != english.npos) {
    const tString whole = english;
    const tString replaced = Translator().Translate(whole);
    if (replaced != whole) return replaced;
  }
  return Translator().Translate(plain);
}

}  // namespace

tString Tr(std::string_view english, tLanguage language) {
  const tString* builtIn = FindBuiltInText(english, language);
  if (builtIn && !Translator().HasTexts()) return *builtIn;
  const tString plain = english.substr(0, english.find("##"));
  const tString replaced = Replaced(english, plain);
  return builtIn && replaced == plain ? Translator().Translate(*builtIn) : replaced;
}

tString Tr(std::string_view english, std::initializer_list<tString> parts) {
  const tString mark = "%s";
  tString text = Tr(english);
  int at = 0;
  for (const tString& part : parts) {
    at = text.FindString(mark, at);
    if (at < 0) break;
    text.Delete(at, at + 1);
    text.Insert(at, part);
    at += part.Length();
  }
  return text;
}

tUnit DirectionLetter(tDirection direction, tLanguage language) {
  constexpr const char* kLetters[] = {"N##north", "S##south", "E##east", "W##west",
                                      "U##up",    "D##down",  "L##left", "R##right"};
  return Tr(kLetters[static_cast<int>(direction)], language)[0];
}
