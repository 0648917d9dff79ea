#include "nav/navigator/trail_recorder.h"

#include <gtest/gtest.h>

#include "bench/task_bench.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** A boat that sails a step every second, and its trail. */
class TrailRecorder : public testing::Test {
 protected:
  TrailRecorder() {
    tDataStorageProxy::SetStore(nullptr);
    WhenSaved<tActiveTrail>([this](auto& wanted) { recorder.Select(wanted.id); });
    recorder.Resume();
  }
  ~TrailRecorder() override { gRecordSaved<tActiveTrail>.Forget(); }

  void Sail(int seconds, double degrees, double nauticalMiles = 0.01, bool connected = true) {
    for (int i = 0; i < seconds; ++i) {
      bench::Wait(1000);
      fix.course = degrees * kRadiansPerDegree;
      tLatLon here = fix.Position();
      here.Offset(nauticalMiles, fix.course);
      fix.SetPosition(here);
      recorder.AddFix(fix, connected);
    }
  }
  void Lose() {
    tGpsFix none = fix;
    none.valid = false;
    recorder.AddFix(none, false);
  }

  /** One letter for each point: 'o' begins a line, '-' goes on with it. */
  std::string Points(int trail) const {
    const auto track = store->GetTrailPoints(trail, 0, store->GetTrailPointCount(trail));
    std::string points;
    for (int i = 0; track && i < track->Count(); ++i) points += track->IsConnected(i) ? '-' : 'o';
    return points;
  }
  std::string Points() const { return Points(recorder.ActiveTrail()); }

  const tDataStorageProxy store{};
  tTrailRecorder recorder;
  tGpsFix fix = [] {
    tGpsFix harbour;
    harbour.valid = true;
    harbour.SetPosition(tLatLon::Degrees(50, 1));
    return harbour;
  }();
};

TEST_F(TrailRecorder, NamesTheEmptyTrailInTheChosenLanguage) {
  const int trail = recorder.ActiveTrail();
  Sail(1, 0);
  recorder.NameIn(tLanguage::German);
  EXPECT_EQ(store->GetTrailName(trail), "Spur 1") << "the first choice names it in any case";
  store->SetTrailName(trail, "Trail home");
  recorder.NameIn(tLanguage::German);
  EXPECT_EQ(store->GetTrailName(trail), "Trail home") << "the user's own";
  store->SetTrailName(trail, "Trail 1");
  recorder.NameIn(tLanguage::German);
  EXPECT_EQ(store->GetTrailName(trail), "Trail 1") << "known by this name since it has points";
}

TEST_F(TrailRecorder, KeepsTurnsOnly) {
  Sail(1, 0, 0.01, false);
  Sail(20, 0);
  EXPECT_EQ(Points(), "o");
  Sail(20, 359);
  Sail(20, 357);
  EXPECT_EQ(Points(), "o") << "north is north";
  const tMercatorPoint corner(fix.Position());
  Sail(5, 90);
  EXPECT_EQ(Points(), "o-");
  EXPECT_EQ(store->GetTrailPoints(recorder.ActiveTrail(), 1, 1)->points[0], corner);
  Sail(1, 90, 18);
  Sail(1, 90);
  EXPECT_EQ(Points(), "o--") << "after 20 miles in any case";
}

TEST_F(TrailRecorder, KeepsTheCornerToACourseThatTheLastTurnWentThrough) {
  constexpr double kStep = 0.0016;
  Sail(1, 0, kStep, false);
  Sail(100, 0, kStep);
  Sail(4, 45, kStep);
  for (const double course : {90, 45, 135}) Sail(100, course, kStep);
  EXPECT_EQ(Points(), "o---");
}

TEST_F(TrailRecorder, YawingMakesNoPointsOnAStraightCourse) {
  constexpr double kStep = 0.0014;  // at 5 knots
  Sail(1, 0, kStep, false);
  for (int i = 0; i < 100; ++i) Sail(5, i % 2 ? 8 : -8, kStep);
  EXPECT_EQ(Points(), "o");
  const tMercatorPoint furthest(fix.Position());
  Sail(20, 180, kStep);
  EXPECT_EQ(Points(), "o-") << "back on the same line";
  const auto end = store->GetTrailPoints(recorder.ActiveTrail(), 1, 1)->points[0];
  EXPECT_NEAR(end.y, furthest.y, 15);
  for (int i = 0; i < 90; ++i) Sail(1, 180 + 2 * i, 4 * kStep);
  EXPECT_GT(Points().size(), 8U) << "a wide bend";
}

TEST_F(TrailRecorder, SwingingAtAnchorMakesFewPoints) {
  constexpr double kStep = 0.0014;
  Sail(1, 0, kStep, false);
  Sail(200, 0, kStep);
  const auto swing = [&](int times) {
    for (int i = 0; i < times; ++i) Sail(10, i % 4 * 90, kStep);
  };
  swing(40);
  const auto before = Points().size();
  swing(100);
  EXPECT_EQ(Points().size(), before);
  Lose();
  Sail(1, 0, kStep, false);
  swing(40);
  Sail(200, 90, kStep);
  swing(4);
  EXPECT_GE(Points().size(), before + 4) << "under way again";
  EXPECT_NE(Points().find('o', before), std::string::npos) << "the unit was off there";
}

TEST_F(TrailRecorder, KeepsEachLaneHoweverLongSheSearches) {
  constexpr double kStep = 0.0014;
  Sail(1, 0, kStep, false);
  for (int lane = 0; lane < 40; ++lane) {
    Sail(30, lane % 2 * 180, kStep);  // 78 metres
    Sail(6, 90, kStep);
  }
  EXPECT_GE(Points().size(), 80U);
}

TEST_F(TrailRecorder, TheRealBoatAndTheSimulatedOneEachHaveTheirOwn) {
  const auto sail = [&](bool isSimulated) {
    fix.simulated = isSimulated;
    Sail(1, 0, 0.01, false);
    Sail(10, 0);
    return recorder.ActiveTrail();
  };
  const int first = sail(true);
  EXPECT_EQ(store->GetTrailCount(), 1) << "who sails first has the one that is there";
  const int real = sail(false);
  EXPECT_EQ(sail(true), first);
  recorder.Finish();
  recorder.Resume();
  EXPECT_EQ(sail(false), real) << "also after power-off";
  EXPECT_EQ(Points(first), "o-o-");

  store->DeleteTrail(first);
  sail(false);
  int other = kNoItem;
  store->AddTrail(other);
  EXPECT_EQ(other, first) << "the number is free again";
  const int second = sail(true);
  EXPECT_NE(second, other);

  sail(false);
  store->DeleteTrail(second);
  sail(false);
  while (store->AddTrail(other) == kStored) {
  }
  EXPECT_EQ(sail(true), kNoItem) << "there is no room";
  EXPECT_EQ(sail(false), real);
  store->DeleteTrail(real);
  const int last = sail(true);
  EXPECT_NE(last, kNoItem);
  EXPECT_EQ(sail(false), last) << "the real boat's way is kept in any case";
  EXPECT_EQ(sail(true), kNoItem);
}

TEST_F(TrailRecorder, AChosenOneIsForTheBoatThatSailsAndAshoreForTheNextTrip) {
  const auto sail = [&](bool isSimulated) {
    fix.simulated = isSimulated;
    Sail(1, 0, 0.01, false);
    Sail(5, 0);
    return recorder.ActiveTrail();
  };
  const auto choose = [&] {
    int chosen = kNoItem;
    store->AddTrail(chosen);
    kActiveTrail.Save({chosen});
    return chosen;
  };
  sail(false);
  const int game = sail(true);
  const int ashore = choose();
  recorder.Resume();
  EXPECT_EQ(sail(true), game);
  EXPECT_EQ(sail(false), ashore);
  const int atSea = choose();
  Sail(1, 0);
  EXPECT_EQ(sail(true), game);
  EXPECT_EQ(sail(false), atSea);
  kActiveTrail.Save({game});
  Sail(1, 0);
  EXPECT_EQ(recorder.ActiveTrail(), game) << "he wants that";

  sail(true);
  const int inGame = choose();
  Sail(1, 0);
  EXPECT_EQ(sail(false), game);
  EXPECT_EQ(sail(true), inGame);
  store->DeleteTrail(inGame);
  kActiveTrail.Save(kActiveTrail.Load());
  EXPECT_EQ(recorder.ActiveTrail(), game) << "which is the real boat's now";
}

TEST_F(TrailRecorder, CountsTimeOrWay) {
  struct {
    tTrailRecording settings;
    const char* points;
  } const cases[] = {
      {{.criterion = tTrailCriterion::Time, .seconds = 3}, "o---"},
      {{.criterion = tTrailCriterion::Time, .seconds = 1}, "o----------"},
      {{.criterion = tTrailCriterion::Distance, .nauticalMiles = 0.045}, "o--"},
  };
  for (const auto& c : cases) {
    recorder.Apply(c.settings);
    recorder.Select(kNoItem);
    Sail(1, 0, 0.01, false);
    Sail(10, 0);
    EXPECT_EQ(Points(), c.points);
  }
}

TEST_F(TrailRecorder, EndsLinesWhereTheBoatWasSeenLast) {
  Sail(1, 0, 0.01, false);
  Sail(10, 0);
  const tMercatorPoint last(fix.Position());
  Lose();
  Lose();
  EXPECT_EQ(Points(), "o-");
  EXPECT_EQ(recorder.End().point, last);
  Sail(1, 0, 1, false);
  Sail(10, 0);
  recorder.Apply({.on = false});
  EXPECT_EQ(Points(), "o-o-") << "and where the user has switched it off";
  Sail(10, 90);
  recorder.Apply({});
  Sail(1, 90);
  EXPECT_EQ(Points(), "o-o-o");
}

TEST_F(TrailRecorder, LeadsToWhereThePowerWasCut) {
  Sail(1, 0, 0.01, false);
  Sail(10, 0);
  tTrailRecorder afterwards;
  afterwards.Resume();
  EXPECT_EQ(Points(), "o-");
  EXPECT_EQ(afterwards.End().point, tMercatorPoint(fix.Position()));
  afterwards.Finish();
  tTrailRecorder afterPowerOff;
  afterPowerOff.Resume();
  EXPECT_EQ(Points(), "o-");
}

TEST_F(TrailRecorder, GoesOnWithAnotherTrail) {
  const int first = recorder.ActiveTrail();
  Sail(1, 0, 0.01, false);
  Sail(10, 0);
  int other = kNoItem;
  store->AddTrail(other);
  kActiveTrail.Save({other});
  Sail(1, 0);
  EXPECT_EQ(Points(first), "o-");
  EXPECT_EQ(Points(other), "o");
}

TEST_F(TrailRecorder, ClearedPointsStayAway) {
  recorder.HoldPoints();
  Sail(1, 0, 0.01, false);
  Sail(10, 0);
  const int cleared = recorder.ActiveTrail();
  store->DeleteTrail(cleared);
  kActiveTrail.Save({});
  recorder.DrawPoints(nullptr);
  EXPECT_EQ(recorder.ActiveTrail(), cleared) << "the number is free again";
  EXPECT_EQ(kActiveTrail.Load().id, cleared);
  EXPECT_EQ(Points(), "");
  store->DeleteAllTrails();
  Sail(1, 0);
  EXPECT_EQ(Points(), "o") << "it goes on without being told";
}

TEST_F(TrailRecorder, WaitsWhileAPictureIsDrawn) {
  recorder.Apply({.criterion = tTrailCriterion::Time, .seconds = 1});
  recorder.HoldPoints();
  Sail(1, 0, 0.01, false);
  Sail(48, 0);
  EXPECT_EQ(Points(), "");
  Sail(1, 0);
  EXPECT_EQ(Points().size(), 50U);
  Sail(3, 0);
  recorder.DrawPoints(nullptr);
  EXPECT_EQ(Points().size(), 53U);
}

TEST_F(TrailRecorder, TakesAwayTrailsThatNeverBegan) {
  const int active = recorder.ActiveTrail();
  const auto add = [&](const tString& name) {
    int trail = kNoItem;
    store->AddTrail(trail);
    store->SetTrailName(trail, name);
    return trail;
  };
  add("Trail 7");
  const int named = add("Trailer"), own = add("Ours");
  recorder.Resume();
  EXPECT_EQ(store->GetTrailCount(), 2);
  EXPECT_EQ(store->GetTrailIndex(named), kNoItem);
  EXPECT_NE(store->GetTrailIndex(own), kNoItem);
  EXPECT_EQ(recorder.ActiveTrail(), active);
}

}  // namespace
