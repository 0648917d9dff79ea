#include <gmock/gmock.h>

#include <cmath>

#include "core/geo/position_format.h"
#include "core/memory_stream.h"
#include "core/text/language.h"
#include "core/unit_settings.h"
#include "yardstick.h"

namespace {

using testing::ElementsAre;
using enum tPositionNotation;

double Metres(const tLatLon& a, const tLatLon& b) {
  return std::hypot(a.lat - b.lat, std::remainder(a.lon - b.lon, kTwoPi) * std::cos(a.lat)) *
         6371000;
}

class PositionText : public testing::Test {
 protected:
  ~PositionText() override {
    gLanguage = tLanguage::English;
    SetSettingsStore(nullptr);
  }

  static tPositionFormat In(tPositionNotation notation, tLanguage language = tLanguage::English) {
    tPositionSettings settings;
    settings.format = notation;
    settings.mapFix = {tMercatorPoint(tLatLon::Degrees(50, 2)), 50000};
    settings.loranGri = 6731;
    gLanguage = language;
    return tPositionFormat(settings);
  }
};

TEST_F(PositionText, LooksAsTheUserChose) {
  const struct {
    tPositionNotation notation;
    double lat, lon;
    std::array<const char*, 3> lines;
  } cases[] = {
      {Degrees, 47.123456, -8.5, {"N  47.12346°", "W   8.50000°", ""}},
      {Degrees, -0.000004, 0, {"N   0.00000°", "W   0.00000°", ""}},
      {Degrees, 90, 180, {"N  90.00000°", "E 180.00000°", ""}},
      {DegreesMinutes, -33.8568, 151.2153, {"S  33°51.408'", "E 151°12.918'", ""}},
      {DegreesMinutesSeconds, 1.99999, 0.01, {"N   2°00'00.0\"", "E   0°00'36.0\"", ""}},
      {Utm, 43.642567, -79.387139, {"17", " 630084 E", "4833439 N"}},
      {Mgrs, 43.642567, -79.387139, {"17TPJ", "30084", "33439"}},
      {MgrsOldRows, 43.642567, -79.387139, {"17TPU", "30084", "33439"}},
      {MapFix, 50.01, 1.99, {"U:   0.87\"", "L:   0.56\"", ""}},
      {BritishGrid, 51.5007, -0.1246, {"TQ", "30268 E", "79647 N"}},
      {IrishGrid, 53.3498, -6.2603, {"O", "15903 E", "34672 N"}},
      {SwissGrid, 46.95108, 7.43864, {"0600001 E", "0200000 N", ""}},
      {MercatorMetres, 0, 180, {"        0", " 19970326", ""}},
  };
  for (auto& c : cases) {
    const tPositionText text = In(c.notation).FormatPosition(tLatLon::Degrees(c.lat, c.lon));
    EXPECT_THAT(text.lines, ElementsAre(c.lines[0], c.lines[1], c.lines[2]));
  }
}

TEST_F(PositionText, OfANationalGridIsOnItsOwnDatum) {
  const tLatLon position = tLatLon::Degrees(50.5, -1);
  const auto eastings = [&](int32_t datum) {
    tPositionFormat format = In(Degrees);
    format.datum = datum;
    return format.FormatPosition(position, ' ', BritishGrid).lines[1].ToUtf8();
  };
  EXPECT_EQ(eastings(0), "71019 E");
  EXPECT_EQ(eastings(68), "71019 E") << "that of New Zealand";
  EXPECT_NE(eastings(135), "71019 E") << "Scotland's variant";
}

TEST_F(PositionText, EveryNotationLeadsBackWithoutMoving) {
  for (tLanguage language :
       {tLanguage::English, tLanguage::German, tLanguage::Russian, tLanguage::Greek}) {
    for (int i = 0; i < kPositionNotations; ++i) {
      const tPositionFormat format = In(static_cast<tPositionNotation>(i), language);
      int written = 0;
      for (double lat = -89.5; lat <= 89.5; lat += 2.37) {
        for (double lon = -180; lon <= 180; lon += 2.9) {
          const tLatLon position = tLatLon::Degrees(lat, lon);
          const auto text = format.TryFormatPosition(position, ' ', format.format);
          if (!text) continue;
          ++written;
          const auto exact = format.ParsePosition(*text, position);
          ASSERT_TRUE(exact) << text->lines[0] << text->lines[1] << text->lines[2];
          ASSERT_EQ(*exact, position);
          if (format.format == LoranTd) continue;  // Needs to be told which of two places.
          const auto back = format.ParsePosition(*text);
          ASSERT_TRUE(back) << text->lines[0] << text->lines[1] << text->lines[2] << " " << lat
                            << " " << lon;
          // A hundredth of an inch on the chart is the coarsest step.
          ASSERT_LT(Metres(*back, position), format.format == MapFix ? 10 : 2.5)
              << text->lines[0] << text->lines[1] << text->lines[2] << " " << lat << " " << lon;
        }
      }
      EXPECT_GT(written, 1) << PositionFormatName(format.format);
    }
  }
}

TEST_F(PositionText, MgrsIsReadAlikeByGeoConvert) {
  const tPositionFormat format = In(Mgrs);
  std::vector<tLatLon> places;
  std::vector<std::string> questions;
  for (double lat = -79.5; lat < 84; lat += 2.3) {
    for (double lon = -179.7; lon < 180; lon += 5.1) {
      places.push_back(tLatLon::Degrees(lat, lon));
      const tPositionText text = format.FormatPosition(places.back());
      questions.push_back((text.lines[0] + text.lines[1] + text.lines[2]).ToUtf8());
    }
  }
  // Its south-western corner is what a reference of metres stands for.
  const std::vector<std::string> answers = AskYardstick("GeoConvert -n -g -p 6", questions);
  double largest = 0;
  for (size_t i = 0; i < places.size(); ++i) {
    double lat = NAN, lon = NAN;
    ASSERT_EQ(std::sscanf(answers[i].c_str(), "%lf %lf", &lat, &lon), 2) << questions[i];
    largest = std::max(largest, Metres(tLatLon::Degrees(lat, lon), places[i]));
  }
  std::cout << "MGRS, largest difference: " << largest << " m\n";
  EXPECT_LT(largest, 0.75);
}

TEST_F(PositionText, DecimalsAreReadAsTheLanguageWritesThem) {
  tUnitSettings units;
  units.distance = tDistanceUnit::Metric;
  kUnitSettings.Save(units);
  const tPositionFormat chart = In(MapFix, tLanguage::German);
  const tLatLon position = tLatLon::Degrees(50.02, 2.03);
  const tPositionText offsets = chart.FormatPosition(position, '0');
  EXPECT_THAT(offsets.lines, ElementsAre("O: 004,44 cm", "R: 004,28 cm", ""));
  const auto back = chart.ParsePosition(offsets);
  ASSERT_TRUE(back);
  EXPECT_LT(Metres(*back, position), 5);

  const tPositionFormat loran = In(LoranTd, tLanguage::German);
  const tPositionText tds = loran.FormatPosition(position);
  EXPECT_GT(tds.lines[1].Find(','), 0);
  tPositionText edited = tds;
  edited.lines[1][edited.lines[1].Length() - 1] = '0';
  const auto near = loran.ParsePosition(edited, position);
  ASSERT_TRUE(near);
  EXPECT_LT(Metres(*near, position), 50);
}

TEST_F(PositionText, WhatIsNoPositionIsRefused) {
  const struct {
    tPositionNotation notation;
    std::array<const char*, 3> lines;
  } cases[] = {
      {Degrees, {"", "", ""}},
      {Degrees, {"N  4-.12345°", "W   8.00000°", ""}},
      {Degrees, {"N  90.00000°", "W   8.00000°", ""}},
      {DegreesMinutes, {"N  10°60.000'", "W   8°00.000'", ""}},
      {DegreesMinutesSeconds, {"N  54°15'75.0\"", "W   8°00'00.0\"", ""}},
      {DegreesMinutes, {"N  10°00.000'", "W 180°00.001'", ""}},
      {Utm, {"61", " 500000 E", "4833439 N"}},
      {Utm, {"17", " 999999 E", "4833439 N"}},
      {Mgrs, {"17TAJ", "30084", "33439"}},  // a column of another zone
      {Mgrs, {"17TIJ", "30084", "33439"}},
      {Mgrs, {"17", "30084", "33439"}},
      {BritishGrid, {"AA", "30269 E", "79640 N"}},
      {IrishGrid, {"I", "30269 E", "79640 N"}},
      {SwissGrid, {"1000000 E", "0200000 N", ""}},
  };
  for (auto& c : cases) {
    const tPositionText text{{c.lines[0], c.lines[1], c.lines[2]}};
    EXPECT_FALSE(In(c.notation).ParsePosition(text)) << c.lines[0];
  }
}

TEST_F(PositionText, IsBlankWhereTheNotationEnds) {
  const tLatLon arctic = tLatLon::Degrees(84.1, 3);
  const struct {
    tPositionNotation notation;
    std::array<const char*, 3> lines;
  } cases[] = {{Utm, {"--", " ------ O", "------- N"}},
               {Mgrs, {"-----", "-----", "-----"}},
               {BritishGrid, {"--", "----- O", "----- N"}},
               {SwissGrid, {"------- O", "------- N", ""}}};
  for (auto& c : cases) {
    tPositionFormat format = In(c.notation, tLanguage::Swedish);
    EXPECT_THAT(format.FormatPosition(arctic).lines,
                ElementsAre(c.lines[0], c.lines[1], c.lines[2]));
  }
  tPositionFormat unset = In(MapFix);
  unset.mapFix.scale = 0;
  EXPECT_THAT(unset.FormatPosition(arctic).lines, ElementsAre("U: ---.--\"", "R: ---.--\"", ""));
  tPositionFormat noChain = In(LoranTd);
  noChain.loranSecondary2 = 'V';
  EXPECT_THAT(noChain.FormatPosition(arctic).lines, ElementsAre("6731XV", "-----.--", "-----.--"));
}

TEST_F(PositionText, ThreeLinesFoldIntoTwo) {
  const tLatLon toronto = tLatLon::Degrees(43.642567, -79.387139);
  EXPECT_THAT(In(Utm).FormatPositionTwoLines(toronto), ElementsAre("17  630084 E", "   4833439 N"));
  EXPECT_THAT(In(Mgrs).FormatPositionTwoLines(toronto), ElementsAre("17TPJ 30084", "      33439"));
  EXPECT_THAT(In(Degrees).FormatPositionTwoLines(toronto),
              ElementsAre("N  43.64257°", "W  79.38714°"));
}

TEST(PositionSettings, KeepTheirFormInTheStore) {
  SetSettingsStore(nullptr);
  const tPositionSettings fresh = kPositionSettings.Load();
  EXPECT_EQ(fresh.format, DegreesMinutes);
  tMemoryStream stream;
  ASSERT_EQ(SettingsStore().ReadSetting(17, 0, stream), 0);
  const std::vector<uint8_t> bytes(stream.Bytes().begin(), stream.Bytes().end());
  EXPECT_EQ(bytes, (std::vector<uint8_t>{1, 0, 3, 0, 0, 0, 0, 0,    0,    0,   0,
                                         0, 0, 0, 0, 0, 0, 0, 0x8A, 0x25, 'X', 'Y'}));

  tPositionSettings damaged = fresh;
  damaged.format = static_cast<tPositionNotation>(99);
  kPositionSettings.Save(damaged);
  EXPECT_EQ(kPositionSettings.Load().format, DegreesMinutes);
}

}  // namespace
