#include "core/text/name_entry.h"

#include <gtest/gtest.h>

#include <vector>

#include "core/text/entry_characters.h"

namespace {

tNameList Names(std::vector<tString> names) {
  return {static_cast<int>(names.size()), [names](int i) { return names.at(i); }};
}

TEST(NameEntry, FindsTheNeighbours) {
  const tNameList list = Names({"ALPHA", "BETA", "GAMMA"});
  struct {
    const char* prefix;
    bool wrap;
    int lower, upper;
  } const cases[] = {{"BE", false, 0, 1}, {"beta", false, 1, 1}, {"ZZ", false, 2, 3},
                     {"ZZ", true, 2, 0},  {"", false, -1, 0},    {"", true, 2, 0}};
  for (auto& c : cases) {
    const tNameNeighbours near = FindNearestName(c.prefix, list, c.wrap);
    EXPECT_EQ(near.lower, c.lower) << c.prefix;
    EXPECT_EQ(near.upper, c.upper) << c.prefix;
  }
  EXPECT_EQ(FindNearestName("A", Names({}), true).upperName, "");
}

TEST(NameEntry, SpinsOnlyToLettersThatGoOn) {
  const tNameList list = Names({"Aachen", "Bergen", "Bodø", "Brest", "Brisbane", "Ærø"});
  struct {
    bool up;
    const char* text;
    int cursor, found;
  } const cases[] = {{true, "A", 0, 1},   {true, "B", 0, 5},  {true, "Æ", 0, 0},
                     {false, "A", 0, 5},  {false, "Æ", 0, 1}, {false, "B", 0, 0},
                     {true, "Be", 1, 2},  {true, "Bo", 1, 3}, {true, "Br", 1, 1},
                     {false, "Be", 1, 3}, {true, "B", 1, 1},  {true, "Aachen", 6, 0}};
  for (auto& c : cases) {
    EXPECT_EQ(SpinNameCharacter(c.up, c.text, c.cursor, list, 0), c.found)
        << (c.up ? "up " : "down ") << c.text;
  }
}

TEST(NameEntry, LeavesALetterWhereAccentsDoNotCount) {
  tNameList list = Names({"ALPHA", "BETA", "GAMMA"});
  list.folded = true;
  EXPECT_EQ(SpinNameCharacter(true, "A", 0, list, 0), 1);
  EXPECT_EQ(SpinNameCharacter(true, "B", 0, list, 1), 2);
  EXPECT_EQ(SpinNameCharacter(true, "G", 0, list, 2), 0);
  EXPECT_EQ(SpinNameCharacter(false, "B", 0, list, 1), 0);
}

TEST(EntryCharacters, FollowTheLanguage) {
  EXPECT_EQ(TextEntryCharacters(tLanguage::French, tCharacterSet::RightLeft), "DG");
  EXPECT_EQ(TextEntryCharacters(tLanguage::Dutch, tCharacterSet::UpDown), "BO");
  EXPECT_EQ(TextEntryCharacters(tLanguage::Russian, tCharacterSet::NorthSouth), "СЮ");
  // Names of the world map are Latin everywhere.
  EXPECT_NE(TextEntryCharacters(tLanguage::Russian, tCharacterSet::Text).FindString("яabc"), -1);
  EXPECT_EQ(TextEntryCharacters(tLanguage::Norwegian, tCharacterSet::Text),
            TextEntryCharacters(tLanguage::English, tCharacterSet::Text));
}

}  // namespace
