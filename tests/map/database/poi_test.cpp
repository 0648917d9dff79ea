#include "map/database/map_test.h"
#include "map/database/poi_overlays.h"
#include "userdata/user_symbols.h"

namespace {

tMercatorPoint At(double latitude, double longitude) {
  return tMercatorPoint(tLatLon::Degrees(latitude, longitude));
}

tBytes Box(const tBytes& inside) {
  return tBytes().U8(1).U32(21 + inside.size(), 200000, 5100000, 100000, 5000000).Add(inside);
}
tBytes Point(const std::string& name) {
  return tBytes().U8(2).U32(14 + name.size(), -12000, 5150000).Add(name).U8(0);
}

}  // namespace

TEST(PointLists, ColumnsGoByTheirHeadingsAndCamerasByTheirNames) {
  const std::string symbol = UserSymbolName(kFirstUserSymbol + 3);
  const struct {
    std::string file;
    const char* name;
    int symbol, feet;
  } cases[] = {
      {"-0.12,51.5,GATSO 30\r\n", "GATSO 30", 10016, -10000},
      {"\n  -0.12, 51.5,\"SPECS REDLIGHT\",,,\n200,10,too far east\n", "SPECS REDLIGHT", 10017,
       -10000},
      {"Latitude,LONGITUDE,name,elevation\n51.5,-0.12,Hill,100", "Hill", kNoUserSymbol, 328},
      {"name,latitude,longitude\n\"Smith, the \"\"old\"\" wreck\",51.5,-0.12",
       "Smith, the \"old\" wreck", kNoUserSymbol, -10000},
      {"-0.12,51.5,Caf\xC3\xA9", "Caf\u00E9", kNoUserSymbol, -10000},
      {"-0.12,51.5,Caf\xE9", "Caf\u00E9", kNoUserSymbol, -10000},
      {"\xEF\xBB\xBFlongitude,latitude,name\n-0.12,51.5,Hill\n", "Hill", kNoUserSymbol, -10000},
      {"id,latitude,,longitude,name,symbol\n7,51.5,x,-0.12,TEMP," + symbol, "TEMP",
       kFirstUserSymbol + 3, -10000}};
  for (const auto& c : cases) {
    tReaderOf in(c.file);
    tPoiBlock block(nullptr);
    ReadPoiCsv(in, [&](const tPoiRecord& point) { return block.Add(point); });
    ASSERT_EQ(block.Points().size(), 1u) << c.file;
    const tPoiRecord point = block.Record(0);
    EXPECT_EQ(std::tuple(point.position, point.name, point.symbol, point.elevationFeet),
              std::tuple(At(51.5, -0.12), c.name, c.symbol, c.feet));
  }
}

TEST(PointLists, HowSpreadsheetsWriteThemMatters) {
  const struct {
    std::string file;
    std::vector<std::string> names;
  } cases[] = {
      {"Longitude, Latitude , Name\n-0.12, 51.5,Hill\n", {"Hill"}},
      {"-0,12;51,5;Hill\n-0,12;51,5;\"Smith, the; wreck\"", {"Hill", "Smith, the; wreck"}},
      {"Länge;Breite;Ort\n-0,12;51,5;Hill", {"Hill"}},
      {"Name;Latitude;Longitude\r\nHill, old;51,5;-0,12\r\nPier;51.5;-0.12", {"Hill, old", "Pier"}},
      {"-0.12,51.5,Hill; old\n\"-0,12\",\"51,5\",Pier\n-0,12;51,5;Another way",
       {"Hill; old", "Pier"}},
      {"Lat,Lon,Name\n51.5,-0.12,Unknown headings\n", {}},
      {"latitude,longitude,name\n,-0.12,No latitude\n51.5,0.12W,Letters\n51.5,-0.12,Hill",
       {"Hill"}},
      {"a,b,c,d,e,f,g,h,i,j,name,longitude,latitude\n,,,,,,,,,,Hill,-0.12,51.5\n", {"Hill"}},
      {"comment,name,longitude,latitude\n" + std::string(2000, 'x') + ",Hill,-0.12,51.5", {"Hill"}},
      {"comment,name,longitude,latitude\n\"Dry, at "
       "\"\"low\"\"\r\n\r\nwater\",\"Old\nhill\",-0.12,51.5\n"
       "x,Pier,-0.12,51.5",
       {"Old hill", "Pier"}},
      {"\"name\" , \"longitude\", \"latitude\"\n\"Joe's \"\"rock\"\", inner\" , \"-0.12\",51.5\n"
       "\t\"Old\nhill\" ,-0.12,51.5",
       {"Joe's \"rock\", inner", "Old hill"}},
      {"-0.12,51.5,\"Hill\n-0.12,51.5,\"Pier\"\n-0.12,51.5,\"Quay\n", {"\"Hill", "Pier", "\"Quay"}},
      {"-0.12,51.5," + std::string(60'000, 'x') + "\n-0.12,51.5,Pier",
       {std::string(1000, 'x'), "Pier"}}};
  for (const auto& c : cases) {
    tReaderOf in(c.file);
    tPoiList list;
    ReadPoiCsv(in, [&](const tPoiRecord& point) { return list.Add(point, nullptr); });
    std::vector<std::string> names;
    for (const auto& block : list.Blocks()) {
      for (std::size_t i = 0; i < block->Points().size(); ++i) {
        const tPoiRecord point = block->Record(i);
        EXPECT_EQ(point.position, At(51.5, -0.12)) << c.file;
        names.push_back(point.name.ToUtf8());
      }
    }
    EXPECT_EQ(names, c.names) << c.file;
  }
}

TEST(PointLists, OneThatIsTooLongKeepsItsFirstPointsAndLeavesTheHeapToOthers) {
  const auto nameOf = [](int line) { return std::string(line % 900, 'x') + std::to_string(line); };
  std::string file = "longitude,latitude,name,highway\n";
  for (int line = 0; line < 40'000; ++line) file += "1,2," + nameOf(line) + ",A1\n";
  tReaderOf in(file);
  const std::int32_t before = DeviceHeapBytesInUse();
  tPoiList list;
  ReadPoiCsv(in, [&](const tPoiRecord& point) { return list.Add(point, nullptr); });
  EXPECT_LT(in.Position(), in.Size());
  EXPECT_NEAR(DeviceHeapBytesInUse() - before, tPoiList::kMostBytes, 100'000);

  int line = 0;
  for (const auto& block : list.Blocks()) {
    for (std::size_t i = 0; i < block->Points().size(); ++i) {
      const tPoiRecord point = block->Record(i);
      ASSERT_EQ(std::pair(point.name.ToUtf8(), point.roadName.ToUtf8()),
                std::pair(nameOf(line++), std::string("A1")));
    }
  }
}

TEST(PointBoxes, GiveTheirPointsHoweverDeepTheyLie) {
  const tBytes deleted = tBytes().U8(0).U32(9).Add("gone");
  const struct {
    std::string file;
    std::vector<std::string> names;
  } cases[] = {
      {Point("Alone"), {"Alone"}},
      {Box(Box(Point("Caf\u00E9").Add(deleted).Add(Point("Pier"))).Add(Box(Point("Caf\xE9")))),
       {"Caf\u00E9", "Pier", "Caf\u00E9"}},
      {Point("Before").Add(tBytes().U8(2).U32(0, 0, 0, 0)).Add(Point("After")), {"Before"}},
      {Point("Whole").Add(Point("Cut").substr(0, 15)), {"Whole"}}};
  for (const auto& c : cases) {
    tReaderOf in(c.file);
    std::vector<std::string> names;
    ReadPoiBoxes(in, [&](const tPoiRecord& point) {
      EXPECT_EQ(point.position, At(51.5, -0.12));
      names.push_back(point.name.ToUtf8());
      return true;
    });
    EXPECT_EQ(names, c.names);
  }
}
