#include "nav/navigator/trail_drawing.h"

#include <gtest/gtest.h>

#include "graphics/draw_state.h"
#include "graphics/graphics.h"
#include "userdata/data_storage_proxy.h"

namespace {

/** A picture of 100 x 100 pixels, with 10 metres to each. */
class TrailDrawing : public testing::Test {
 protected:
  TrailDrawing() {
    tDataStorageProxy::SetStore(nullptr);
    tDataStorageProxy()->AddTrail(trail);
    tDataStorageProxy()->SetTrailStyle(trail, {.colour = 9});
    picture.surface = tGraphics::CreateSurface({100, 100});
    picture.view = tViewTransform({0, 0}, {1000, 1000}, {100, 100}, 0, {500, 500});
  }
  bool IsDrawn(int x, int y) const {
    const tPixmap& pixmap = tDrawState::Of(picture.surface)->pixmap;
    return pixmap.pixels[y * pixmap.stride + x] != pixmap.pixels[0];
  }

  int trail = kNoItem;
  tPlotRequest picture;
};

TEST_F(TrailDrawing, JoinsWhatIsConnected) {
  const tTrailPoints points{{{500, 100}, {500, 300}, {500, 700}, {500, 900}},
                            {false, true, false, true}};
  tDataStorageProxy()->SetTrailVisible(trail, false);
  DrawTrailPoints(picture, trail, points);
  EXPECT_FALSE(IsDrawn(20, 50)) << "the user does not want to see it";
  tDataStorageProxy()->SetTrailVisible(trail, true);
  DrawTrailPoints(picture, trail, points);
  EXPECT_TRUE(IsDrawn(20, 50));
  EXPECT_FALSE(IsDrawn(50, 50)) << "nobody knows how the boat came over";
  EXPECT_TRUE(IsDrawn(33, 50)) << "a circle at the end";
  EXPECT_TRUE(IsDrawn(80, 50));
}

}  // namespace
