#include "graphics/canvas.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <array>

#include "core/text/string.h"
#include "graphics/callout.h"
#include "graphics/display.h"
#include "graphics/graphics.h"

namespace {

struct tSheet {
  tRef<tCanvas> canvas = MakeRef<tCanvas>();
  tSharedHandle surface;

  explicit tSheet(tSize size) : surface(tGraphics::CreateSurface(size)) {
    canvas->Attach(surface);
    canvas->SetColor(kSlotFill, kWhite);
    canvas->DrawBox(0, 0, size.width - 1, size.height - 1);
    canvas->SetColor(kSlotLine, kBlack);
    canvas->SetColor(kSlotFill, kRed);
    canvas->SetColor(kSlotText, kBlack);
  }
  tCanvas* operator->() { return canvas.Get(); }
  tPixel At(int x, int y) const { return tDrawState::Of(surface)->pixmap.Row(y)[x]; }

  /** A row of pixels as letters: '.' white, 'r' red, 'k' black, '?' anything else. */
  std::string Row(int y, int from, int to) const {
    std::string row;
    for (int x = from; x <= to; ++x) {
      const tPixel p = At(x, y);
      row += p == tDisplay::PalettePixel(kWhite)   ? '.'
             : p == tDisplay::PalettePixel(kRed)   ? 'r'
             : p == tDisplay::PalettePixel(kBlack) ? 'k'
                                                   : '?';
    }
    return row;
  }
  /** The box around all that is not white. */
  tRect Drawn() const {
    const tSize size = tDrawState::Of(surface)->pixmap.Size();
    tRect box{size.width, size.height, -1, -1};
    for (int y = 0; y < size.height; ++y) {
      for (int x = 0; x < size.width; ++x) {
        if (At(x, y) == tDisplay::PalettePixel(kWhite)) continue;
        box = {std::min(box.left, x), std::min(box.top, y), std::max(box.right, x),
               std::max(box.bottom, y)};
      }
    }
    return box;
  }
};

TEST(Canvas, AreasFilledWithAPictureJoin) {
  constexpr int kSet = 90;
  const tBitmap picture({3, 1});
  const std::array<std::uint8_t, 3> row = {kBlack, kRed, kNoColour};
  std::copy(row.begin(), row.end(), picture.Row(0));
  ASSERT_TRUE(tGraphics::SetIcon(kSet, 0, picture, {}));
  tSheet sheet({12, 4});
  sheet->SelectIconSet(kSet);
  sheet->SetPatternBitmap(0);
  sheet->DrawBox(1, 0, 4, 3, kBoxPattern);
  sheet->BeginPolygon();
  sheet->BeginContour(1);
  for (const auto& [x, y] : {std::pair{5, 0}, {10, 0}, {10, 4}, {5, 4}}) {
    sheet->AddPolygonPoint(x, y);
  }
  sheet->FillPolygon();
  EXPECT_EQ(sheet.Row(2, 0, 11), ".r.kr.kr.k..");
  tGraphics::ClearIconSet(kSet);
}

TEST(Canvas, PatternsRunOnAlongALineOfSegments) {
  tSheet whole({40, 3}), pieces({40, 3});
  for (tSheet* sheet : {&whole, &pieces}) {
    (*sheet)->SetFillPattern(0b00111, 5);
    (*sheet)->SetColor(kSlotGap, kNoColour);
  }
  whole->DrawLine(0, 1, 39, 1, kLinePatterned1);
  for (const auto& [from, to] : {std::pair{0, 3}, {3, 17}, {17, 18}, {18, 39}}) {
    pieces->DrawLine(from, 1, to, 1, kLinePatterned1);
  }
  EXPECT_EQ(whole.Row(1, 0, 11), "kkk..kkk..kk");
  EXPECT_EQ(pieces.Row(1, 0, 39), whole.Row(1, 0, 39));
}

// Roads and railways of maps come in steps of a pixel or two.
TEST(Canvas, DotsDashesAndTicksRunOnOverManySegments) {
  for (const int style : {kLineDotted1, kLineWidePatterned, kLineTicked}) {
    int black[2] = {};
    for (const int step : {1, 150}) {
      tSheet sheet({170, 170});
      sheet->SetFillPattern(0x0FFF, 16);
      sheet->SetColor(kSlotGap, kNoColour);
      sheet->SetLineScale(5);
      sheet->SetLineExtent(3);
      for (int i = 10; i < 160; i += step) sheet->DrawLine(i, i, i + step, i + step, style);
      for (int y = 0; y < 170; ++y) {
        const std::string row = sheet.Row(y, 0, 169);
        black[step == 1] += static_cast<int>(std::count(row.begin(), row.end(), 'k'));
      }
    }
    EXPECT_NEAR(black[1], black[0], black[0] / 12) << style;
  }
}

TEST(Canvas, LevelLinesHaveTheirWidthAndSharpEdges) {
  for (int style = kLine1; style <= kLine4; ++style) {
    tSheet sheet({20, 20});
    sheet->DrawLine(3, 10, 16, 10, style);
    const tRect drawn = sheet.Drawn();
    EXPECT_EQ(drawn.Height(), style + 1);
    EXPECT_EQ(sheet.Row(drawn.bottom, 0, 19), "...kkkkkkkkkkkkkk...");
  }
}

TEST(Canvas, AreasThatShareAnEdgeNeitherOverlapNorLeaveAGap) {
  tSheet sheet({60, 50});
  const std::array<std::pair<int, int>, 4> border = {{{20, 0}, {33, 17}, {18, 31}, {25, 49}}};
  for (const bool right : {false, true}) {
    sheet->SetColor(kSlotFill, right ? kRed : kBlack);
    sheet->BeginPolygon();
    sheet->BeginContour();
    for (const auto& [x, y] : border) sheet->AddPolygonPoint(x, y);
    sheet->AddPolygonPoint(right ? 59 : 0, 49);
    sheet->AddPolygonPoint(right ? 59 : 0, 0);
    sheet->ClosePolygon();
    // What else is drawn in between leaves the area alone.
    sheet->DrawText(3, 3, "x");
    sheet->FillPolygon();
  }
  for (int y = 0; y < 50; ++y) {
    const std::string row = sheet.Row(y, 0, 59);
    const auto change = row.find('r');
    EXPECT_EQ(row, std::string(change, 'k') + std::string(60 - change, 'r')) << y;
  }
}

TEST(Canvas, AContourInsideAnotherIsAHole) {
  tSheet sheet({20, 20});
  sheet->BeginPolygon();
  for (const int inset : {2, 7}) {
    sheet->BeginContour();
    const int far = 18 - inset;
    for (const auto& [x, y] : {std::pair{inset, inset}, {far, inset}, {far, far}, {inset, far}}) {
      sheet->AddPolygonPoint(x, y);
    }
  }
  sheet->FillPolygon();
  EXPECT_EQ(sheet.Row(9, 0, 19), "..rrrrr....rrrrr....");
}

TEST(Canvas, KeyedCopiesLetTheGroundAndTheSlotsThrough) {
  tSheet source({6, 1}), sheet({10, 1});
  const std::array<tPixel, 6> pixels = {
      kTransparentPixel, kLineSlotPixel, kFillSlotPixel, 0, 0, 255};
  std::copy(pixels.begin(), pixels.end(), tDrawState::Of(source.surface)->pixmap.Row(0));
  sheet->DrawSurface({1, 0}, source.surface, {0, 0}, {3, 1}, true);
  EXPECT_EQ(sheet.Row(0, 0, 9), "..kr......");
  // What lies beside the source is filled.
  sheet->DrawSurface({4, 0}, source.surface, {-2, 0}, {5, 1}, true);
  EXPECT_EQ(sheet.Row(0, 0, 9), "..krrr.kr.");
}

TEST(Canvas, ScrollingUncoversTheGround) {
  tSheet sheet({8, 3});
  sheet->SetPixel(3, 1);
  sheet->Scroll({1, 0, 6, 2}, 2, 1);
  EXPECT_EQ(sheet.Row(2, 0, 7), ".rr..k..");
  EXPECT_EQ(sheet.Row(0, 0, 7), ".rrrrrr.");
}

TEST(Canvas, ASurfaceStretchesOntoItself) {
  for (const int height : {3, 12}) {
    tSheet sheet({1, 12});
    for (int y = 0; y < 6; y += 2) sheet->SetPixel(0, y);
    const tPixmap& picture = tDrawState::Of(sheet.surface)->pixmap;
    sheet->DrawPixmapScaled({0, 0, 0, height - 1}, {0, 0, 0, 5}, picture);
    std::string column;
    for (int y = 0; y < height; ++y) column += sheet.Row(y, 0, 0);
    EXPECT_EQ(column, height == 3 ? "..." : "kk..kk..kk..");
  }
}

TEST(Canvas, TextsLieAboutTheirPoint) {
  // A point in the middle of the sheet, and where the text must be seen from it.
  enum { Left = 1, Right = 2, Above = 4, Below = 8, AcrossX = 16, AcrossY = 32 };
  struct {
    int flags, where;
  } const cases[] = {{0, Right | Below},
                     {kTextRight, Left | Below},
                     {kTextBaseline | kTextCentred, AcrossX | Above},
                     {kTextRowTop | kTextCentred, AcrossX | Below},
                     {kTextBottom, Right | Above},
                     {kTextOnPoint, AcrossX | AcrossY},
                     {kTextMiddle | kTextRight, Left | AcrossY}};
  for (const auto& c : cases) {
    tSheet sheet({120, 80});
    sheet->DrawText(60, 40, "NESW", c.flags);
    const tRect box = sheet.Drawn();
    const int x = box.right <= 60 ? Left : box.left >= 60 ? Right : AcrossX;
    const int y = box.bottom <= 40 ? Above : box.top >= 40 ? Below : AcrossY;
    EXPECT_EQ(x | y, c.where) << std::hex << c.flags;
  }
}

TEST(Canvas, TurnedTextReadsUpwards) {
  tSheet level({100, 100}), turned({100, 100});
  level->DrawText(50, 50, "Radar");
  turned->DrawText(50, 50, "Radar", 0, 90);
  const tRect a = level.Drawn(), b = turned.Drawn();
  EXPECT_EQ(b.Height(), a.Width());
  EXPECT_EQ(b.Width(), a.Height());
  EXPECT_LE(b.bottom, 50);
  EXPECT_GE(b.left, 50);
}

TEST(Canvas, RestingColoursFollowTheDisplayMode) {
  tSheet sheet({4, 4});
  sheet->SetRestingColours();
  sheet->DrawBox(0, 0, 3, 3);
  const tPixel day = sheet.At(1, 1);
  tDisplay::SetMode(kNightMode);
  sheet->DrawBox(0, 0, 3, 3);
  const tPixel night = sheet.At(1, 1);
  tDisplay::SetMode(kDayMode);
  EXPECT_GT(UnpackRgb(day).green, 200);
  EXPECT_LT(UnpackRgb(night).green, 40);
}

TEST(Callout, StaysOnTheScreenAndOffWhatItExplains) {
  const tString text = "Sets how far the unit looks ahead for shallow water and other dangers";
  for (const tRect anchor : {tRect{10, 300, 200, 324},
                             {700, 300, 799, 324},
                             {300, 0, 500, 24},
                             {760, 0, 799, 10},
                             {0, 575, 799, 599}}) {
    tSheet sheet({800, 600});
    ASSERT_TRUE(DrawTextCallout(sheet.canvas, text, anchor));
    const tRect box = sheet.Drawn();
    EXPECT_TRUE(box.And(anchor).IsEmpty()) << box.left << "," << box.top;
    EXPECT_EQ(box, sheet->ClipRect());
  }
  tSheet sheet({800, 600});
  EXPECT_FALSE(DrawTextCallout(sheet.canvas, text, {790, 0, 800, 10}));
  EXPECT_FALSE(DrawTextCallout(MakeRef<tCanvas>(), text, {0, 0, 10, 10}));
}

}  // namespace
