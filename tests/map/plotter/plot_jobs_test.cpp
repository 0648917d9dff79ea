#include "map/plotter/plot_jobs.h"

#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "graphics/draw_state.h"
#include "graphics/graphics.h"
#include "kernel/mailbox.h"
#include "services/plotjobs/plot_mail.h"

namespace {

tPixel& Pixel(const tSharedHandle& surface) { return *tDrawState::Of(surface)->pixmap.pixels; }

/** Plays the handler of all layers, and the page. A layer writes its code into the first pixel. */
struct tStudio {
  explicit tStudio(std::initializer_list<int> layers) {
    for (const int layer : layers) PlotLayers().RegisterLayerHandler(layer, mail.Address());
  }
  ~tStudio() {
    for (const auto& [layer, to] : PlotLayers().Handlers()) {
      PlotLayers().UnregisterLayerHandler(layer, to);
    }
  }

  void Order(int job, const tSharedHandle& surface, bool isFromScratch = false,
             const tSharedHandle& second = {}) {
    tPlotRequest request;
    request.surface = surface;
    request.secondSurface = second;
    request.isFromScratch = isFromScratch;
    jobs.Draw(job, request, mail.Address());
  }

  /** What was said until nothing more is. */
  std::string Finish() {
    std::string said;
    while (const auto message = mail.GetMail()) {
      if (message->code == tDrawLayerMessage::kCode) {
        const tLayerOrder& order = message->As<tDrawLayerMessage>().order;
        for (const int layer : order.layers) said += std::to_string(layer) + "+";
        said.back() = ' ';
        Pixel(order.backBuffer) = static_cast<tPixel>(order.layers.back());
        jobs.OnLayerDone(tLayerDoneMessage({-7, order.ticket.layer}));  // of no job
        jobs.OnLayerDone(tLayerDoneMessage(order.ticket, order.ticket.layer == 400));
      } else if (message->code == tCancelLayerMessage::kCode) {
        said += "stop ";
      } else if (message->code == tPlotPart::kCode) {
        said += "part ";
      } else if (message->code == tPlotCancelled::kCode) {
        said += "cancelled" + std::to_string(message->As<tPlotCancelled>().job) + " ";
      } else {
        const auto& done = message->As<tPlotDone>();
        said += "done" + std::to_string(done.job) + (done.flags ? "! " : " ");
      }
    }
    return said;
  }

  tMailbox mail;
  tPlotJobs jobs;
  tSharedHandle a = tGraphics::CreateSurface({4, 4}), b = tGraphics::CreateSurface({4, 4});
};

TEST(PlotJobs, PicturesGrowLayerByLayer) {
  bench::Run([] {
    tStudio studio{2100, 400, -1, 1200, 300};
    studio.Order(1, studio.a, true, studio.b);
    EXPECT_EQ(studio.Finish(), "-1 part 300 part 400+1200 2100 done1! ");
    EXPECT_EQ(Pixel(studio.a), 2100);
    EXPECT_EQ(Pixel(studio.b), 1200) << "without the trails";
    studio.Order(2, studio.a);
    EXPECT_EQ(studio.Finish(), "-1 300 400+1200 2100 done2! ");
  });
}

TEST(PlotJobs, OnlyTheNewestOrderOfASurfaceCounts) {
  bench::Run([] {
    tStudio studio{10, 20};
    studio.Order(1, studio.a);
    studio.Order(2, studio.b);
    studio.Order(3, studio.b);
    studio.Order(4, studio.a);
    EXPECT_EQ(studio.Finish(), "10+20 stop 10+20 done4 10+20 done3 ");
  });
}

TEST(PlotJobs, CancellingStopsOnlyWhatHasBegun) {
  bench::Run([] {
    tStudio studio{10, 20};
    Pixel(studio.a) = 1;
    studio.Order(1, studio.a);
    studio.Order(2, studio.b);
    studio.jobs.Cancel(1, studio.a);
    studio.jobs.Cancel(2, studio.b);
    EXPECT_EQ(studio.Finish(), "10+20 stop cancelled1 10+20 done2 ");
    EXPECT_EQ(Pixel(studio.a), 1);

    studio.Order(3, studio.a);
    studio.jobs.Cancel(3, studio.a);
    studio.Order(4, studio.a);
    EXPECT_EQ(studio.Finish(), "10+20 stop 10+20 done4 ");
  });
}

TEST(PlotJobs, NothingThatIsMissingStopsThem) {
  bench::Run([] {
    tStudio studio{};
    studio.Order(1, {});
    studio.Order(2, studio.a);
    EXPECT_EQ(studio.Finish(), "done1 done2 ");

    PlotLayers().RegisterLayerHandler(10, tMailbox().Address());  // gone at once
    PlotLayers().RegisterLayerHandler(20, studio.mail.Address());
    PlotLayers().UnregisterLayerHandler(20, {});
    studio.Order(3, studio.a);
    EXPECT_EQ(studio.Finish(), "20 done3 ");
  });
}

}  // namespace
