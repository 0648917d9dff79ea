#include <gmock/gmock.h>

#include "core/settings_store.h"
#include "instruments/layoutfile/layout_xml.h"
#include "instruments/overlays/overlay_layout.h"
#include "instruments/overlays/overlay_painter.h"
#include "instruments/overlays/overlay_slots.h"
#include "instruments/overlays/overlay_sources.h"
#include "instruments/screens/box_steps.h"
#include "n2k/data/catalogue.h"
#include "n2k/devices/bus_data.h"
#include "nav/gps/gps.h"
#include "ui/toolkit/page_layout_settings.h"
#include "ui/toolkit/window_names.h"
#include "userdata/data_type.h"

namespace {

using testing::ElementsAre;

tOverlay Box(int type, tOverlayStyle style = tOverlayStyle::Digital, tSize size = {100, 40}) {
  tOverlay box(tDeviceDataIdent(DataIdent(type)), tOverlaySize::Small, tOverlay::kVisible);
  box.SetStyle(style);
  box.width = size.width;
  box.height = size.height;
  return box;
}

std::vector<int> Types(const tOverlaySet& set) {
  std::vector<int> types;
  for (const tOverlay& box : set.overlays) types.push_back(box.source.data.datatype);
  return types;
}

std::optional<tScreenLayout> Read(const std::string& file) {
  tXmlReader reader;
  if (!reader.OpenMemory({reinterpret_cast<const std::uint8_t*>(file.data()), file.size()}))
    return {};
  return ReadScreenLayout(reader);
}

class Overlays : public testing::Test {
 protected:
  Overlays() { SetSettingsStore(nullptr); }
};

TEST_F(Overlays, EachPageOfAGroupHasItsSlot) {
  EXPECT_EQ(GetOverlayArrayIndex(tPages::MapAndGauges, kGaugesPage), 22);
  EXPECT_EQ(GetOverlayArrayIndex(tPages::MapAndGauges, kMapPage), 23);
  EXPECT_EQ(GetOverlayArrayIndex(tPages::FactoryTest, kMapPage), 0);
  EXPECT_EQ(GetOverlayArrayIndex(tPages::SonarService, kThirdSonarChartPage), 16);
  kPageLayoutSettings.Save({.iceLayout = true});
  EXPECT_EQ(GetOverlayArrayIndex(tPages::SonarService, kThirdSonarChartPage), 18);
  for (const tWindowKey& page : {kMapPage, kGaugesPage, kRadarPage, kSteeringPage, kSonarChartPage,
                                 kThirdSonarChartPage, kFlasherPage}) {
    for (int pages = 0; pages < 1000; ++pages) {
      EXPECT_LT(GetOverlayArrayIndex(tPages{pages}, page), kOverlaySlots)
          << "raise kOverlaySlots, or files of screen layouts leave the boxes of this page out";
    }
  }
}

TEST_F(Overlays, ANewUnitHasBoxesOnSonarPages) {
  EXPECT_THAT(Types(LoadOverlayArray(0)), ElementsAre());
  EXPECT_THAT(Types(LoadOverlayArray(11)),
              ElementsAre(kSecondDepthData, kDepthData, kTemperatureData));
  kPageLayoutSettings.Save({.gpsHidden = true, .iceLayout = true});
  EXPECT_THAT(Types(LoadOverlayArray(9)), ElementsAre(kDepthData));
  EXPECT_THAT(Types(LoadOverlayArray(6)), ElementsAre());
}

TEST_F(Overlays, AreKeptAsTheyWere) {
  tOverlaySet set{9, {Box(kDepthData), Box(kEngineRpmData, tOverlayStyle::Dial)}, {}};
  ASSERT_TRUE(SaveOverlayArray(set));
  tOverlaySet loaded = LoadOverlayArray(9);
  ASSERT_EQ(Types(loaded), Types(set));
  EXPECT_EQ(loaded.overlays[1].dial, set.overlays[1].dial);

  loaded.overlays.clear();
  ASSERT_TRUE(SaveOverlayArray(loaded));
  EXPECT_TRUE(set.IsOutdated());
  EXPECT_THAT(Types(LoadOverlayArray(9)), ElementsAre()) << "removed boxes do not come back";
}

TEST_F(Overlays, PagesThatHadThoseOfTheMapKeepThem) {
  tOverlaySet map{kFullMapSlot, {Box(kSpeedData)}, {}};
  ASSERT_TRUE(SaveOverlayArray(map));
  UpdateStoredOverlays();
  map.overlays = {Box(kTrackData)};
  ASSERT_TRUE(SaveOverlayArray(map));
  UpdateStoredOverlays();
  EXPECT_THAT(Types(LoadOverlayArray(kSonarAndDataSlot)), ElementsAre(kSpeedData));
}

TEST_F(Overlays, HiddenOnesComeBack) {
  tOverlaySet set{9, {Box(kTrackData), Box(kUnitHoursData)}, {}};
  ASSERT_TRUE(SaveOverlayArray(set));
  kPageLayoutSettings.Save({.gpsHidden = true});
  tOverlaySet seen = LoadOverlayArray(9);
  EXPECT_THAT(Types(seen), ElementsAre(kUnitHoursData));
  seen.overlays.push_back(Box(kTemperatureData));
  ASSERT_TRUE(SaveOverlayArray(seen));
  kPageLayoutSettings.Save({});
  EXPECT_THAT(Types(LoadOverlayArray(9)),
              ElementsAre(kUnitHoursData, kTemperatureData, kTrackData));
}

TEST_F(Overlays, AnotherSourceOnlyStandsIn) {
  const auto report = [](std::uint32_t number, double rpm) {
    const auto bus = BusData();
    tN2kDevice device;
    device.ident = tDeviceIdent(tDeviceClass::N2kDevice);
    device.ident.name.serialWord = number;
    tN2kDevice* known = bus->devices.Find(device.ident.name);
    if (!known) known = bus->devices.Add(device);
    bus->devices.OnHeard(*known);
    known->values.Refresh(tDataValue::Of(DataIdent(kEngineRpmData), rpm));
    return known->ident;
  };
  tDeviceDataIdent box(report(1, 900), DataIdent(kEngineRpmData));
  box.data.dataflags = tDataIdent::kFindSource;  // it has come from a card
  *BusData() = {};
  report(2, 700);
  const auto shown = [&] { return GetDataValue(SourceNow(box)).value; };
  EXPECT_EQ(shown(), 700) << "of another boat, which has other devices";
  report(1, 900);
  EXPECT_EQ(shown(), 900);
  BusData()->devices.Remove(box.device.name);
  EXPECT_FALSE(GetDataValue(SourceNow(box)).IsValid()) << "it is only silent";
  box.data.dataflags = 0;
  BusData()->devices.Find(report(2, 700).name)->ident.devicetype = kGpsDevice;
  EXPECT_FALSE(GetDataValue(SourceNow(box)).IsValid()) << "nor does a receiver stand in";
}

TEST_F(Overlays, ThePositionComesFromWhoeverTellsItNow) {
  *BusData() = {};
  tN2kDevice transponder;
  transponder.ident = tDeviceIdent(tDeviceClass::N2kDevice);
  transponder.ident.name.serialWord = 1;
  tN2kDevice receiver = transponder;
  receiver.ident.name.serialWord = 2;
  receiver.ident.devicetype = kGpsDevice;
  for (const tN2kDevice& device : {transponder, receiver}) {
    BusData()->devices.Add(device);
    const auto follows = [&](int type) {
      return FollowPosition({device.ident, DataIdent(type)}).device == GPS().GetGpsSource();
    };
    EXPECT_TRUE(follows(kSpeedData) && follows(kTrackData) && follows(kLatitudeData));
    EXPECT_FALSE(follows(kHeadingData)) << "a satellite compass goes on telling it";
    BusData()->devices.Find(device.ident.name)->values.Touch(DataIdent(kSpeedData));
    EXPECT_EQ(follows(kSpeedData), device.ident.devicetype == kGpsDevice);
  }
}

tOverlay EngineDial(int type, int modifier, const tGaugeZone& zone) {
  tOverlay box(tDeviceDataIdent(DataIdent(type, modifier)), tOverlaySize::Small, 0);
  box.SetStyle(tOverlayStyle::Dial);
  box.dial.zones[zone.start == 0 ? kLowerMajorZone : kUpperMajorZone] = zone;
  return box;
}

TEST_F(Overlays, ScalesFollowTheUnits) {
  tUnitSettings american, metric;
  metric.distance = tDistanceUnit::Metric;
  metric.temperature = tTemperatureUnit::Celsius;
  metric.depth = tDepthUnit::Meters;
  metric.pressure = tPressureUnit::Bars;
  const struct {
    int type, modifier;
    tGaugeZone zone, metricZone;
    int maxValue, metricMax;
  } cases[] = {
      {kTemperatureData, kEngineTemperature, {true, 210, 250}, {true, 99, 120}, 250, 120},
      {kPressureData, kOilPressure, {true, 0, 10}, {true, 0, 1}, 100, 7},
      {kDepthData, 0, {true, 0, 4}, {true, 0, 2}, 100, 30},
      {kSpeedData, 0, {true, 50, 60}, {true, 80, 100}, 60, 100},
      {kEngineRpmData, 0, {true, 5500, 6000}, {true, 5500, 6000}, 6000, 6000},
  };
  for (const auto& c : cases) {
    kUnitSettings.Save(american);
    tOverlaySet set{19, {EngineDial(c.type, c.modifier, c.zone)}, {}};
    ASSERT_TRUE(SaveOverlayArray(set));
    const std::string file = WriteScreenLayout({{set}, {}});

    kUnitSettings.Save(metric);
    tOverlaySet converted = LoadOverlayArray(19);
    gLanguage = tLanguage::Danish;  // in which feet are "fod"
    const tOverlay fromFile = Read(file).value().sets.at(0).overlays.at(0);
    gLanguage = tLanguage::English;
    for (const tOverlay& box : {converted.overlays.at(0), fromFile}) {
      EXPECT_EQ(box.dial.maxValue, c.metricMax) << c.type;
      EXPECT_EQ(std::ranges::count(box.dial.zones, c.metricZone), 1) << c.type;
    }

    // To and fro a few times: nothing creeps.
    for (int i = 0; i < 6; ++i) {
      ASSERT_TRUE(SaveOverlayArray(converted));
      kUnitSettings.Save(i % 2 == 0 ? american : metric);
      converted = LoadOverlayArray(19);
    }
    EXPECT_EQ(converted.overlays.at(0).dial.maxValue, c.metricMax) << c.type;
    EXPECT_EQ(std::ranges::count(converted.overlays.at(0).dial.zones, c.metricZone), 1) << c.type;
    kUnitSettings.Save({.distance = tDistanceUnit::Nautical});
    converted = LoadOverlayArray(19);
    ASSERT_TRUE(SaveOverlayArray(converted));
    kUnitSettings.Save(american);
    EXPECT_EQ(LoadOverlayArray(19).overlays.at(0).dial.majorStep, set.overlays[0].dial.majorStep);
  }
}

TEST_F(Overlays, ATankOfUnknownSizeShowsNothingValid) {
  tOverlay tank = Box(kFuelRemainingData, tOverlayStyle::Dial);
  tank.Set(tOverlay::kValueValid, true);
  tOverlayPainter().Measure(tank, true);
  EXPECT_FALSE(tank.Has(tOverlay::kValueValid));
}

std::vector<std::pair<int, int>> Places(std::vector<tOverlay> boxes, int corners, tRect area) {
  AnchorOverlays(boxes, corners);
  LayoutOverlays(boxes, area, area);
  std::vector<std::pair<int, int>> places;
  for (const tOverlay& box : boxes) places.emplace_back(box.Rect().left, box.Rect().top);
  return places;
}

TEST(OverlayLayout, FillsColumnsFromTheCorners) {
  using P = std::pair<int, int>;
  const tOverlay box = Box(kDepthData), wide = Box(kDepthData, tOverlayStyle::Digital, {150, 40});
  EXPECT_THAT(Places({box, wide, box}, 1, {0, 0, 799, 99}),
              ElementsAre(P{5, 5}, P{5, 50}, P{160, 5}));
  EXPECT_THAT(Places({box, box, box, box, box}, 4, {0, 0, 799, 599}),
              ElementsAre(P{5, 5}, P{694, 5}, P{5, 554}, P{694, 554}, P{5, 50}));
  EXPECT_EQ(Places(std::vector<tOverlay>(11, wide), 1, {0, 0, 799, 99})[10], (P{650, 5}));
}

TEST(OverlayLayout, GoesRoundWhatTheUserPlaced) {
  using P = std::pair<int, int>;
  const auto placed = [](tOverlayStyle style, int x) {
    tOverlay box = Box(kDepthData, style, {100, 100});
    box.Set(tOverlay::kUserPosition, true);
    box.x = x;
    box.y = 20;
    return box;
  };
  const tRect screen{0, 0, 799, 599};
  const tOverlay figure = Box(kDepthData), dial = Box(kDepthData, tOverlayStyle::Dial);
  EXPECT_EQ(Places({figure, placed(tOverlayStyle::Dial, 50)}, 1, screen)[0], (P{5, 125}));
  EXPECT_EQ(Places({dial, placed(tOverlayStyle::Dial, 50)}, 1, screen)[0], (P{5, 5}));
  EXPECT_EQ(Places({placed(tOverlayStyle::Dial, 800)}, 1, screen)[0], (P{750, 20}));
  EXPECT_EQ(Places({placed(tOverlayStyle::Digital, 800)}, 1, screen)[0], (P{700, 20}));

  // A page that shares the boxes may lie elsewhere. It leaves the place alone that the first one shows.
  std::vector<tOverlay> shared = {placed(tOverlayStyle::Digital, 50)};
  const tRect halves[] = {{400, 300, 799, 599}, screen};
  const tScreenPoint places[] = {{400, 300}, {50, 20}};
  for (int i = 0; i < 2; ++i) {
    LayoutOverlays(shared, halves[i], halves[i]);
    EXPECT_EQ(tScreenPoint(shared[0].Rect().left, shared[0].Rect().top), places[i]);
  }
}

TEST(BoxSteps, EndAtTheEdges) {
  const tRect area{0, 0, 399, 299};
  const auto asFarAsItGoes = [&](tOverlayStyle style, auto step, int dx, int dy) {
    tOverlay box = Box(kDepthData, style, {100, 100});
    while (step(box, dx, dy, area)) {
    }
    return box.Rect();
  };
  EXPECT_EQ(asFarAsItGoes(tOverlayStyle::Digital, MoveBox, 1, 0), (tRect{299, 0, 398, 99}));
  EXPECT_EQ(asFarAsItGoes(tOverlayStyle::Dial, MoveBox, 0, -1), (tRect{0, -50, 99, 49}));
  EXPECT_EQ(asFarAsItGoes(tOverlayStyle::Dial, ResizeBox, 1, 0), (tRect{0, 0, 292, 292}));
  EXPECT_EQ(asFarAsItGoes(tOverlayStyle::Dial, ResizeBox, 0, -1), (tRect{0, 0, 20, 20}));
  EXPECT_EQ(asFarAsItGoes(tOverlayStyle::Slider, ResizeBox, -1, 0), (tRect{0, 0, 20, 99}));
}

std::string Array(const std::string& instance, int boxes) {
  std::string text = "<overlayarray>" + instance;
  while (boxes-- > 0) text += "<overlay><position>15,7</position></overlay>";
  return text + "</overlayarray>";
}

TEST(LayoutXml, GivesBackBoxesAndCaptions) {
  tOverlay dial = Box(kEngineRpmData, tOverlayStyle::Dial, {100, 83});
  dial.dial.showbezel = false;
  const tScreenLayout layout{{{7, {}, {}}, {3, {dial}, {}}, {19, {Box(kDepthData)}, {}}},
                             {{dial.source, "A<B & C"}, {Box(kDepthData).source, ""}}};
  const std::string file = WriteScreenLayout(layout);
  const auto read = Read(file);
  ASSERT_TRUE(read);
  ASSERT_EQ(read->sets.size(), 3u);
  EXPECT_TRUE(read->sets[0].overlays.empty()) << "an emptied page";
  EXPECT_EQ(read->sets[2].slot, 19);
  EXPECT_EQ(read->sets[1].overlays[0].dial, dial.dial);
  EXPECT_EQ(read->sets[1].overlays[0].GaugeSize(), dial.GaugeSize());
  ASSERT_EQ(read->captions.size(), 1u) << "an empty one would take the user's away";
  EXPECT_EQ(read->captions[0].text, tString("A<B & C"));

  const std::size_t firstBox = file.find("<overlayarray>");
  for (std::size_t length = firstBox; length < file.size() - 2; ++length) {
    ASSERT_FALSE(Read(file.substr(0, length))) << "cut off after " << length;
  }
}

TEST(LayoutXml, ScalesFromAnotherScreen) {
  const std::pair<const char*, int> cases[] = {
      {"<screensize>400,300</screensize>", 30}, {"", 15}, {"<screensize>0,300</screensize>", 15}};
  for (const auto& [size, x] : cases) {
    const auto read = Read("<?xml?>" + (size + Array("<instance>1</instance>", 1)));
    EXPECT_EQ(read.value().sets.at(0).overlays.at(0).x, x) << size;
  }
}

TEST(LayoutXml, TakesNoMoreThanAPageCanHave) {
  const auto read = Read("<?xml?>" + Array("<instance>4</instance>", 120) +
                         Array("<instance>40</instance>", 1) + Array("", 1));
  ASSERT_EQ(read.value().sets.size(), 1u);
  EXPECT_EQ(read->sets[0].overlays.size(), 99u);
  EXPECT_FALSE(Read("<?xml?><gpx></gpx>"));
}

}  // namespace
