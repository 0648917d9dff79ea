#include "core/text/translate.h"

#include <gmock/gmock.h>

#include <filesystem>
#include <fstream>
#include <map>
#include <thread>

#include "bench/project_file.h"
#include "core/text/text_line.h"
#include "core/text/translator.h"

namespace {

using testing::ElementsAre;

const char* const kTables[] = {"french",  "german",  "spanish", "italian", "danish",
                               "swedish", "russian", "czech",   "dutch",   "finnish"};

/** Format marks and line breaks, two characters each. */
std::vector<std::string> MarksIn(const std::string& text) {
  std::vector<std::string> marks;
  for (std::size_t i = 0; (i = text.find_first_of("%\\", i)) != std::string::npos; i += 2) {
    if (text.substr(i, 2) != "% ") marks.push_back(text.substr(i, 2));
  }
  return marks;
}

TEST(LanguageTables, SayTheSameThingsInEveryLanguage) {
  std::map<std::string, int> seen;
  for (const char* name : kTables) {
    std::ifstream table(bench::ProjectFile("assets/lang/") + name + ".tsv");
    ASSERT_TRUE(table);
    std::map<std::string, int> here;
    for (std::string line; std::getline(table, line);) {
      const std::size_t tab = line.find('\t');
      if (tab == std::string::npos) continue;
      const std::string english = line.substr(0, tab);
      const std::string text = line.substr(tab + 1);
      EXPECT_EQ(++here[english], 1)
          << name << " has twice: " << english << " (scripts/add_texts </dev/null puts it right)";
      EXPECT_EQ(MarksIn(english), MarksIn(text)) << name << ": " << line;
      EXPECT_FALSE(text.empty()) << name << ": " << line;
      EXPECT_EQ(tString(text).ToUtf8(), text) << name << " has letters that no font has: " << line;
      ++seen[english];
    }
  }
  for (auto& [english, tables] : seen) {
    EXPECT_EQ(tables, static_cast<int>(std::size(kTables))) << "not in every language: " << english;
  }
}

class Translate : public testing::Test {
 protected:
  void SetUp() override {
    Translator().SetFiles(
        {[this](const std::string& name, std::size_t) -> std::optional<std::string> {
           ++reads[name];
           if (!files.contains(name)) return std::nullopt;
           return files[name];
         },
         [this](const std::string& name, const std::string& text, bool append) {
           reports[name] = append ? reports[name] + text : text;
         }});
  }
  void TearDown() override {
    files.clear();
    Translator().SetLanguage(tLanguage::NotSet);
    Translator().SetLanguage(tLanguage::English);
    Translator().SetFiles({});
  }
  std::map<std::string, std::string> files, reports;
  std::map<std::string, int> reads;
};

TEST_F(Translate, BuiltInTextsFollowTheLanguage) {
  struct {
    tLanguage language;
    const char* march;
  } const cases[] = {{tLanguage::English, "March"}, {tLanguage::French, "Mars"},
                     {tLanguage::Russian, "Март"},  {tLanguage::Finnish, "Maaliskuu"},
                     {tLanguage::Greek, "March"},   {tLanguage::NotSet, "March"}};
  for (auto& c : cases) EXPECT_EQ(Tr("March", c.language), c.march);
  EXPECT_EQ(Tr("A text without a row##here", tLanguage::Czech), "A text without a row");
  EXPECT_EQ(Tr("%s and %s", {"%s", "b"}), "%s and b");
  EXPECT_EQ(DirectionLetter(tDirection::Left, tLanguage::Spanish), 'I');
}

TEST_F(Translate, ALanguageFileOfTheSkinComesFirst) {
  files["GREEK.CSV"] =
      "March,x,Martios,FEMININE2\r\n\r\n"
      "\"a, \"\"b\"\"\",,c,\r\n"
      "Depth,,Depth,\nDepth,,Vathos,\nDepth,,Other,\n"
      "north,,Vorras,neutral1\nNorth,,later,\n,no key,x,\nno text,,,\n";
  files["GREEKCities.CSV"] = "Athens,Athina,\nPatras,Achaia\n";
  Translator().SetLanguage(tLanguage::Greek);
  Translator().SetLanguage(tLanguage::Greek);
  EXPECT_EQ(reads["GREEK.CSV"], 1);

  int form = 0;
  EXPECT_EQ(Translator().Translate("march", &form), "Martios");
  EXPECT_EQ(form, 5);
  EXPECT_EQ(Tr("a, \"b\""), "c");
  EXPECT_EQ(Tr("Depth"), "Vathos");
  EXPECT_EQ(Tr("N O R T H"), "Vorras");
  EXPECT_EQ(Tr("no text"), "no text");
  EXPECT_EQ(Translator().Untranslate("vathos"), "Depth");
  EXPECT_EQ(Translator().Untranslate("Depth"), "Depth");
  EXPECT_EQ(Translator().TranslateName("Athens"), "Athina");
  EXPECT_EQ(Translator().NamesByText()->front().key, "Patras");
  EXPECT_EQ(reports["badtranslated.txt"],
            "GREEK: Depth->Depth  and   Depth->Vathos\n"
            "GREEK: Depth->Vathos  and   Depth->Other\n");

  Translator().SetLanguage(tLanguage::English);
  EXPECT_EQ(Tr("Depth"), "Depth");
}

TEST_F(Translate, AFileReplacesEnglishAndBuiltInTexts) {
  files["FRENCH.CSV"] = "March,,Ventose,\nAvril,,Germinal,\n";
  Translator().SetLanguage(tLanguage::French);
  EXPECT_EQ(Tr("March"), "Ventose");
  EXPECT_EQ(Tr("April"), "Germinal");
  EXPECT_EQ(Tr("May"), "Mai");
}

TEST_F(Translate, AFileIsInUtf8OrInTheUnitsMarkup) {
  const tString wanted = "Шумы", other = "Глубина";
  files["RUSSIAN.CSV"] = "\xEF\xBB\xBF\"Sounds\",,Шумы,\nDepth,," + other.ToMarkupText() + ",\n";
  Translator().SetLanguage(tLanguage::Russian);
  EXPECT_EQ(Tr("Sounds"), wanted);
  EXPECT_EQ(Tr("Depth"), other);
}

TEST_F(Translate, AFileTellsNamesakesApart) {
  files["CZECH.CSV"] = "Volume,,Hlasitost,\nVolume##of liquids,,Objem,\nReverse,,Zpet,\n";
  Translator().SetLanguage(tLanguage::Czech);
  EXPECT_EQ(Tr("Volume"), "Hlasitost");
  EXPECT_EQ(Tr("Volume##of liquids"), "Objem");
  EXPECT_EQ(Tr("Reverse##gear"), "Zpet");
}

TEST_F(Translate, OthersAskWhileALanguageIsLoaded) {
  files["GREEK.CSV"] = "Depth,,Vathos,\n";
  std::atomic<bool> done = false;
  std::thread asking([&] {
    while (!done) {
      const tString text = Tr("Depth");
      if (text != "Depth" && text != "Vathos") ADD_FAILURE() << text;
    }
  });
  for (int i = 0; i < 200; ++i) {
    Translator().SetLanguage(i % 2 ? tLanguage::Greek : tLanguage::English);
  }
  done = true;
  asking.join();
}

TEST(TextLine, LinesAndFields) {
  std::string_view text = "\r\n\r\nfirst\r\nsecond";
  EXPECT_EQ(ReadTextLine(text), "");
  EXPECT_EQ(ReadTextLine(text), "first");
  EXPECT_EQ(ReadTextLine(text), "second");
  EXPECT_TRUE(text.empty());

  std::string_view line = "a\",b,\"c,\"\"d\",e\"";
  EXPECT_EQ(ReadCsvField(line), "a,b");
  EXPECT_EQ(ReadCsvField(line), "c,\"d");
  EXPECT_EQ(ReadCsvField(line), "e");
  EXPECT_EQ(ReadCsvField(line), "");
}

}  // namespace
