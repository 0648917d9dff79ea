#include "core/text/entry_characters.h"

#include "core/text/translate.h"

namespace {

constexpr const char* kLetters[kBuiltInLanguages] = {
    "abcdefghijklmnopqrstuvwxyz",
    "aàâbcçdeéêëèfghïiîjklmnoôpqrstuùûvwxyz",
    "abcdefghijklmnopqrstuvwxyzßäöü",
    "aábcdeéfghiíjklmnñoópqrstuúüvwxyz",
    "aàbcdeèéfghiìîíjklmnoòópqrstuùúvwxyz",
    "abcdefghijklmnopqrstuvwxyzæøå",
    "abcdefghijklmnopqrstuvwxyzåäö",
    // The world map has its names in Latin letters.
    "абвгдеёжзийклмнопрстуфхцчшщъыьэюяabcdefghijklmnopqrstuvwxyz",
    "aábcčdďeéěfghiíjklmnňoópqrřsštťuúůvwxyýzž",
    "aàáâäbcdeèéêëfghiìíîïjklmnoòóôöpqrstuùúûüvwxyz",
    "abcdefghijklmnopqrstuvwxyzåäö",
};

tString TextCharacters(tLanguage language) {
  const tString marks =
      language == tLanguage::Spanish ? "!¡#&*()-/'.,0123456789" : "!#&*()-/'.,0123456789";
  return " " + tString(kLetters[BuiltInSlot(language)]) + marks;
}

}  // namespace

tString TextEntryCharacters(tLanguage language, tCharacterSet set) {
  const auto pair = [&](tDirection first, tDirection second) {
    tString letters(DirectionLetter(first, language));
    return letters += DirectionLetter(second, language);
  };
  switch (set) {
    case tCharacterSet::Digits:
    case tCharacterSet::MoreDigits:
      return "0123456789";
    case tCharacterSet::BlankDigits:
      return " 0123456789";
    case tCharacterSet::Text:
      return TextCharacters(language);
    case tCharacterSet::AmPm:
      return "AP";
    case tCharacterSet::NorthSouth:
      return pair(tDirection::North, tDirection::South);
    case tCharacterSet::WestEast:
      return pair(tDirection::West, tDirection::East);
    case tCharacterSet::CelsiusFahrenheit:
      return "CF";
    case tCharacterSet::GridLetters:
      return "ABCDEFGHJKLMNOPQRSTUVWXYZ";
    case tCharacterSet::GridBands:
      return "CDEFGHJKLMNPQRSTUVWX";
    case tCharacterSet::GridColumns:
      return "ABCDEFGHJKLMNPQRSTUVWXYZ";
    case tCharacterSet::GridRows:
      return "ABCDEFGHJKLMNPQRSTUV";
    case tCharacterSet::UpDown:
      return pair(tDirection::Up, tDirection::Down);
    case tCharacterSet::RightLeft:
      return pair(tDirection::Right, tDirection::Left);
    case tCharacterSet::Sign:
      return "+-";
    case tCharacterSet::BlankStar:
      return " *";
  }
  return {};
}
