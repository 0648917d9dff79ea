#include "bench/task_bench.h"
#include "host/clock.h"
#include "kernel/task.h"
#include "map/database/database_mail.h"
#include "map/database/database_proxy.h"
#include "map/database/map_read_lock.h"
#include "map/database/map_test.h"
#include "map/database/start.h"
#include "map/database/vector_charts.h"
#include "storage/flash_task.h"

namespace {

const bench::tServices kServices = {{"Flash", 145, tTaskRow::Task, FlashMain},
                                    {"Database", 55, tTaskRow::Task, DatabaseMain},
                                    {"DatabaseDrawing", 30, tTaskRow::Task, DatabaseDrawingMain}};

class MapService : public testing::Test {
 protected:
  MapService() {
    PutFile("village.at5", village::Map().Bytes());
    bench::Wait(3000);
  }

  static void ChangeMapData(auto change) {
    tMapData data = kMapData.Load();
    change(data);
    kMapData.Save(data);
  }
  template <class T>
  static tRef<T> Await(tMailbox& mailbox) {
    if (mailbox.WaitForMail(5000) != kDone) return nullptr;
    return tRef<T>(&mailbox.GetMail()->As<T>());
  }
  static void Order(const tPicture& picture, const std::vector<int>& layers,
                    const tMailbox& replyTo) {
    Post<tDrawLayerMessage>(PlotLayers().Handlers().at(layers[0]),
                            tLayerOrder{.ticket = {7, std::int16_t(layers[0])},
                                        .layers = layers,
                                        .backBuffer = picture.surface,
                                        .view = picture.view,
                                        .replyTo = replyTo.Address()});
  }
};

}  // namespace

TEST_F(MapService, DrawsLayerAfterLayerWithoutAPauseAndAnswersCancelledOnesToo) {
  bench::Run([] {
    tMailbox plotter;
    const tPicture picture(ViewOf({}, 1), false);
    const std::int64_t begun = host::TheClock().Milliseconds();
    for (const auto& [layer, handler] : PlotLayers().Handlers()) {
      const tLayerTicket ticket{7, std::int16_t(layer)};
      Order(picture, {layer}, plotter);
      if (layer == 300) Post<tCancelLayerMessage>(handler, ticket);
      const auto done = Await<tLayerDoneMessage>(plotter);
      EXPECT_TRUE(done && done->ticket == ticket);
    }
    EXPECT_LT(host::TheClock().Milliseconds() - begun, 100);
    EXPECT_EQ(picture.ColourAt(-150, 50), village::kWater);
    EXPECT_EQ(picture.Count(village::kRoad), 0);
  });
}

TEST_F(MapService, ALayerUnderWayHearsThatNobodyWantsIt) {
  struct : tVectorCharts {
    void DrawLayer(tMapDrawJob& job) override {
      for (int i = 0; i < 20 && !job.isCancelled; ++i) TaskSleep(100);
      wasCancelled = job.isCancelled;
      ++drawn;
    }
    bool wasCancelled = false;
    int drawn = 0;
  } charts;
  SetVectorCharts(&charts);
  ChangeMapData([](tMapData& data) { data.source = kVectorCharts; });
  bench::Run([] {
    tMailbox plotter;
    const tPicture picture(ViewOf({}, 1), false);
    Order(picture, {kPrepareViewLayer}, plotter);
    Await<tLayerDoneMessage>(plotter);
    Order(picture, {kChartAreasLayer, kChartLinesLayer}, plotter);
    EXPECT_EQ(plotter.WaitForMail(300), kTimedOut);
    Post<tCancelLayerMessage>(PlotLayers().Handlers().at(kChartAreasLayer),
                              tLayerTicket{7, kChartAreasLayer});
    EXPECT_TRUE(Await<tLayerDoneMessage>(plotter));
  });
  EXPECT_TRUE(charts.wasCancelled);
  EXPECT_EQ(charts.drawn, 1) << "nor the next layer of the same order";
  ChangeMapData([](tMapData& data) { data = {}; });
  SetVectorCharts(nullptr);
}

TEST_F(MapService, ARescanWaitsForReadersAndTellsItsListeners) {
  bench::Run([] {
    tMailbox listener;
    const tDatabaseProxy maps;
    ASSERT_TRUE(maps.AddScanListener(9, listener.Address()));
    tRef<tScanStateMessage> begins;
    {
      const tMapReadGuard guard;
      PutFile("new.at5", village::Square("new", {0, 0, 9, 9}, kRed).Bytes());
      begins = Await<tScanStateMessage>(listener);
      ASSERT_TRUE(begins && begins->isScanning && begins->key == 9);
      EXPECT_EQ(listener.WaitForMail(1000), kTimedOut);
      const tMapReadGuard again;
      EXPECT_EQ(MapDatabase().Catalogue().atlases.size(), 1u);
    }
    const auto ends = Await<tScanStateMessage>(listener);
    ASSERT_TRUE(ends && !ends->isScanning && ends->generation == begins->generation);
    EXPECT_EQ(MapDatabase().Catalogue().atlases.size(), 2u);

    maps.RequestRescan();
    EXPECT_EQ(Await<tScanStateMessage>(listener)->generation, ends->generation + 1);
  });
}

TEST_F(MapService, PassesQuestionsOnToTheCharts) {
  struct : tVectorCharts {
    std::optional<double> Zoom(const tChartZoomQuery& query) override {
      return query.metresPerPixel / 2;
    }
    std::optional<tChartDetails> PointObjects(const tSharedHandle&) override {
      return tChartDetails{"Point Objects", {}, {}};
    }
  } charts;
  SetVectorCharts(&charts);
  bench::Run([] {
    tDatabaseProxy maps;
    EXPECT_EQ(maps.GetChartZoom({{}, 8}), 4);
    EXPECT_EQ(maps.GetChartPointObjects({}).value().title, "Point Objects");
    EXPECT_FALSE(maps.GetChartObjectDetails({}));
  });
  SetVectorCharts(nullptr);
}
