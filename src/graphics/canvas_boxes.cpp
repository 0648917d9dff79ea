#include "graphics/canvas.h"
#include "graphics/graphics.h"
#include "graphics/picture_fill.h"

namespace {

constexpr int kNone = -1;

/** One pixel all round: the slot of its top and left side, and that of its bottom and right side.
 *  kNone leaves the fill. */
struct tEdge {
  int topLeft = kNone;
  int bottomRight = kNone;
};

struct tBoxLook {
  int fill;
  tEdge edges[4];  // from the outside in
};

constexpr tEdge kLineEdge = {kSlotLine, kSlotLine};
constexpr tEdge kLightFirst = {kSlotBevelOuterLight, kSlotBevelInnerDark};
constexpr tEdge kDarkFirst = {kSlotBevelInnerDark, kSlotBevelOuterLight};
constexpr tEdge kGreyEdge = {kSlotBevelInnerDark, kSlotBevelInnerDark};
constexpr tEdge kSoftEdge = {kSlotBevelOuterDark, kSlotBevelOuterDark};
constexpr tEdge kChosenEdge = {kSlotSelectedGround, kSlotSelectedGround};

// clang-format off
constexpr tBoxLook kBoxLooks[kBoxStyles] = {
    /*  0 filled */            {kSlotFill, {}},
    /*  1 raised thin */       {kSlotFill, {kLightFirst}},
    /*  2 selected */          {kSlotSelectedGround, {}},
    /*  3 selected behind */   {kSlotRestingGround, {}},
    /*  4 raised */            {kSlotFill, {kGreyEdge, {kSlotBevelOuterLight, kSlotBevelOuterDark}}},
    /*  5 button */            {kSlotFill, {kGreyEdge, {kSlotBevelOuterLight, kSlotBevelOuterDark}}},
    /*  6 button down */       {kSlotRestingGround, {kGreyEdge, {kSlotBevelOuterDark, kNone}}},
    /*  7 sunken thin */       {kSlotFill, {kDarkFirst}},
    /*  8 sunken */            {kSlotFill, {{kSlotBevelOuterLight, kSlotBevelOuterDark},
                                            {kSlotBevelInnerLight, kSlotBevelInnerDark}}},
    /*  9 sunken selected */   {kSlotFill, {kChosenEdge, kChosenEdge}},
    /* 10 sunken greyed */     {kSlotFill, {kSoftEdge}},
    /* 11 inner frame */       {kNone, {kSoftEdge, kGreyEdge}},
    /* 12 group */             {kNone, {kSoftEdge}},
    /* 13 pattern */           {kNone, {}},
    /* 14 frame */             {kNone, {kLineEdge}},
    /* 15 two-tone */          {kSlotFill, {kLineEdge, {kSlotBevelOuterLight, kSlotBevelOuterLight}}},
    /* 16 edged */             {kSlotFill, {kGreyEdge}},
    /* 17 frame of 2 */        {kNone, {kLineEdge, kLineEdge}},
    /* 18 frame of 3 */        {kNone, {kLineEdge, kLineEdge, kLineEdge}},
    /* 19 frame of 4 */        {kNone, {kLineEdge, kLineEdge, kLineEdge, kLineEdge}},
    /* 20 free */              {kNone, {kLineEdge}},
    /* 21 title */             {kSlotSelectedGround, {{kNone, kSlotBevelInnerDark}}},
    /* 22 callout */           {kSlotFill, {kLineEdge}},
    /* 23 free */              {kNone, {kLineEdge}},
    /* 24 free */              {kNone, {kLineEdge}},
    /* 25 panel */             {kSlotFill, {{}, kLightFirst, {}, kDarkFirst}},
    /* 26 free */              {kNone, {kLineEdge}},
    /* 27 chosen frame */      {kNone, {kChosenEdge, kChosenEdge}},
};
// clang-format on

}  // namespace

void tCanvas::DrawBox(int x1, int y1, int x2, int y2, int style, int transparency) {
  if (!state) return;
  if (x1 > x2) std::swap(x1, x2);
  if (y1 > y2) std::swap(y1, y2);
  const tRaster raster = state->Raster();
  tRect box{Near(x1), Near(y1), Near(x2), Near(y2)};
  if (style < 0 || style >= kBoxStyles) style = kBoxFilled;
  const tBoxLook& look = kBoxLooks[style];

  if (style == kBoxPattern) {
    if (const tPixmap picture = tGraphics::IconPixmap(state->iconSet, state->patternIcon)) {
      FillWithPicture(raster, box, picture);
    }
    return;
  }
  if (look.fill != kNone) {
    const int ink = (64 - std::clamp(transparency, 0, 64)) / 2;
    if (ink >= 16) state->texts.Cover(box.And(raster.clip));
    if (ink == 32) {
      raster.Fill(box, state->Colour(look.fill));
    } else {
      const tRect in = box.And(raster.clip);
      for (int y = in.top; y <= in.bottom; ++y) {
        raster.MixRow(y, in.left, in.right, state->Colour(look.fill), ink);
      }
    }
  }
  for (const tEdge& edge : look.edges) {
    if (box.IsEmpty()) break;
    if (edge.topLeft != kNone) {
      const tPixel colour = state->Colour(edge.topLeft);
      raster.Row(box.top, box.left, box.right, colour);
      raster.Column(box.left, box.top, box.bottom, colour);
    }
    if (edge.bottomRight != kNone) {
      const tPixel colour = state->Colour(edge.bottomRight);
      raster.Row(box.bottom, box.left, box.right, colour);
      raster.Column(box.right, box.top, box.bottom, colour);
    }
    box = box.Shrunk(1);
  }
}
