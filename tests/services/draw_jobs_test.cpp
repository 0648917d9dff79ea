#include <gtest/gtest.h>

#include "services/alarm_notes.h"
#include "services/plotjobs/draw_job_tracker.h"

namespace {

class DrawJobs : public testing::Test, public tPlotPainter, public tTrailPen {
 protected:
  DrawJobs() {
    jobs.SetPainter(this);
    jobs.SetTrailPen(this);
    jobs.Hold();
  }
  void Draw(int job, const tPlotRequest&, const tMailAddress&) override {
    drawn += std::to_string(job) + " ";
  }
  void HoldPoints() override { drawn += "hold "; }
  void DrawPoints(const tPlotRequest* picture) override { drawn += picture ? "trail " : "free "; }

  static tPlotRequest On(const tSharedHandle& surface) {
    tPlotRequest request;
    request.surface = surface;
    request.showsTrail = true;
    return request;
  }
  static tSharedHandle Surface() { return tSharedHandle(MakeRef<tSharedObject>()); }

  tDrawJobTracker jobs;
  tAlarmNotes notes;
  std::string drawn;
  const tSharedHandle left = Surface(), right = Surface();
};

TEST_F(DrawJobs, OnlyTheNewestOfASurfaceCounts) {
  const int old = jobs.Submit(On(left));
  const int now = jobs.Submit(On(left));
  const int other = jobs.Submit(On(right));
  EXPECT_EQ(std::exchange(drawn, ""), "hold 0 hold 1 hold 2 ");
  jobs.OnDone({old, 0});
  EXPECT_EQ(notes.Take(), "");
  jobs.OnPart({now, 5, 1, 7});
  EXPECT_EQ(notes.Take(), "e14");
  EXPECT_TRUE(jobs.TakePart(now));
  EXPECT_FALSE(jobs.TakePart(now));
  EXPECT_EQ(jobs.Result(5).steps, 7);
  jobs.OnDone({now, 99});
  EXPECT_EQ(notes.Take(), "e15");
  EXPECT_TRUE(jobs.IsDone(now));
  EXPECT_FALSE(jobs.IsDone(old));
  jobs.OnCancelled({other, 0});
  EXPECT_EQ(notes.Take(), "e16");
  EXPECT_EQ(drawn, "free ");
  jobs.OnCancelled({77, 0});
  EXPECT_EQ(notes.Take(), "e16") << "nothing is left, whoever asked";
}

TEST_F(DrawJobs, TheTrailGoesOnInTheLastPicture) {
  const int job = jobs.Submit(On(left));
  drawn.clear();
  jobs.OnDone({job, 0});
  EXPECT_EQ(notes.Take(), "e15 e16");
  EXPECT_EQ(drawn, "trail ");
}

TEST_F(DrawJobs, ResultsForAPageThatIsGoneAreDropped) {
  const int job = jobs.Submit(On(left));
  jobs.Release();
  EXPECT_FALSE(jobs.IsReady());
  jobs.Hold();
  const int next = jobs.Submit(On(left));
  jobs.OnDone({job, 0});
  EXPECT_EQ(notes.Take(), "");
  jobs.OnDone({next, 0});
  EXPECT_EQ(notes.Take(), "e16") << "the unit cannot tell them apart before it was idle";
  EXPECT_TRUE(jobs.IsReady());
}

}  // namespace
