#include "core/text/xml_reader.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

std::span<const std::uint8_t> Bytes(std::string_view text) {
  return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

/** What a waypoint table hears of a document. */
std::vector<std::string> Heard(const std::string& document) {
  std::vector<std::string> heard;
  const auto hear = [&](const char* what) {
    return [&heard, what](std::string_view text) {
      heard.push_back(std::string(what) + "=" + std::string(text));
    };
  };
  const std::vector<tXmlElement> table = {
      {"gpx", {}, {{"wpt", hear("new"), {{"lat", hear("lat")}, {"name", hear("name")}}, [&] {
                      heard.push_back("end");
                    }}}}};
  tXmlReader reader;
  if (!reader.OpenMemory(Bytes(document))) return {"no XML"};
  reader.Parse(table);
  return heard;
}

TEST(XmlReader, HearsOfElementsAndAttributes) {
  const std::string head = "\xEF\xBB\xBF<?xml version='1.0'?><!DOCTYPE gpx>\n<gpx a='1'>";
  struct {
    std::string document;
    std::vector<std::string> heard;
  } const cases[] = {
      {"<wpt lat=\"1 = > 2\"><name>A</name></wpt>", {"new=wpt", "lat=1 = > 2", "name=A", "end"}},
      {"<wpt/><WPT lat='1'/>", {"new=wpt", "end", "new=WPT", "lat=1", "end"}},
      {"<wpt><name /><name lang='en' >B</name ></wpt>", {"new=wpt", "name=", "name=B", "end"}},
      {"<wpt><name>\n  two\n\n  lines\n </name></wpt>", {"new=wpt", "name=two lines", "end"}},
      {"<wpt><name>R&amp;B &#xF8; &x; <b>!</b> 1 < 2</name></wpt>",
       {"new=wpt", "name=R&B ø &x; <b>!</b> 1 < 2", "end"}},
      {"<wpt><name><![CDATA[a & b]]></name></wpt>", {"new=wpt", "name=a & b", "end"}},
      {"<wpt><name>A<!-- </name> -->Z</name></wpt>", {"new=wpt", "name=AZ", "end"}},
      {"<wpt><name><![CDATA[</name>]]>&#x000000041;</name></wpt>",
       {"new=wpt", "name=</name>A", "end"}},
      {"<ext><ext/><ext><wpt/></ext></ext><!-- <wpt/> --><wpt/>", {"new=wpt", "end"}},
      {"<wpt lat='7", {"new=wpt", "lat=7", "end"}},
  };
  for (auto& c : cases) EXPECT_EQ(Heard(head + c.document), c.heard) << c.document;
  EXPECT_THAT(Heard("<gpx><wpt/></gpx>"), ElementsAre("no XML"));
  EXPECT_THAT(Heard(""), ElementsAre("no XML"));
}

TEST(XmlReader, LongTextsAreCutAndAFailingReadEnds) {
  std::string name;
  tXmlReader reader;
  const std::string document =
      "<?xml?><a>" + std::string(10000, 'x') + "</a><a>" + std::string(5, 'y') + "</a>";
  std::vector<std::size_t> lengths;
  ASSERT_TRUE(reader.OpenMemory(Bytes(document)));
  reader.Parse({{"a", [&](std::string_view text) { lengths.push_back(text.size()); }}});
  EXPECT_THAT(lengths, ElementsAre(4096, 5));

  bool failed = false;
  ASSERT_TRUE(reader.Open(
      [&](std::span<std::uint8_t> to) {
        if (failed) return -1;
        failed = true;
        std::ranges::copy(Bytes("<?xml?><a>z"), to.begin());
        return 11;
      },
      0));
  reader.Parse({{"a", [&](std::string_view text) { name = text; }}}, [](int) {});
  EXPECT_EQ(name, "z");
}

TEST(XmlReader, Numbers) {
  EXPECT_THAT(ParseNumbers<2>("12, -3"), ElementsAre(12, -3));
  EXPECT_THAT(ParseNumbers<2>("45"), ElementsAre(0, 0));
  EXPECT_THAT(ParseNumbers<3>("1,2,"), ElementsAre(0, 0, 0));
}

}  // namespace
