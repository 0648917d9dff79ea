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

int Depth(const tOverlayNode& node) {
  return 1 + (node.children.empty() ? 0 : Depth(node.children[0]));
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

TEST(PointLists, OneThatIsTooLongKeepsItsFirstPointsAndLeavesTheHeapToOthers) {
  const auto nameOf = [](int line) { return std::string(line % 900, 'x') + std::to_string(line); };
  std::string file = "name,highway\n";
  for (int line = 0; line < 40'000; ++line) file += nameOf(line) + ",A1\n";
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

TEST(PointBoxes, ABoxHasPointsOrTwoBoxes) {
  const tBytes point = tBytes().U8(2).U32(8).Add("abc");
  tReaderOf in(Box(Box(tBytes(point).Add(point)).Add(Box(tBytes(point).Add(Box({}))))));
  const tOverlayNode root = ReadOverlayFile(in);
  EXPECT_NEAR(root.place.x1, At(51, 2).x, 1);
  EXPECT_NEAR(root.place.y0, At(50, 1).y, 1);
  ASSERT_EQ(root.children.size(), 2u);
  EXPECT_EQ(root.children[0].firstRecordOffset, 42);
  EXPECT_EQ(root.children[1].firstRecordOffset, 79);
  EXPECT_EQ(Depth(root.children[1]), 1);
}

TEST(PointBoxes, RecordsThatLeadNowhereOrTooDeepEndTheReading) {
  tReaderOf stuck(Box(tBytes().U8(2).U32(0, 0)));
  EXPECT_EQ(ReadOverlayFile(stuck).firstRecordOffset, -1);
  tBytes deep;
  for (int i = 0; i < 1000; ++i) deep = Box(deep);
  tReaderOf in(deep);
  EXPECT_EQ(Depth(ReadOverlayFile(in)), 32);
}
